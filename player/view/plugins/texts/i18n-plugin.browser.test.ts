/*
 * Checks which dictionary serves a language, how later texts join earlier ones, and that players
 * don't change each other's dictionaries.
 */
import { expect, test } from "vitest";
import { showPlayer } from "../../testing/show-player.ts";
import { type I18nOptions, I18nPlugin } from "./i18n-plugin.ts";

const create = (options: I18nOptions) =>
  showPlayer(I18nPlugin, { plugins: { [I18nPlugin.label]: options } }).plugin;
/**
 * Unless told otherwise, the text of "play" is the language's own name, so the answer shows which
 * dictionary gave it.
 */
const dictionary = (lang: string, play = lang) => ({ lang, map: { bar: { play, stop: "Stop" } } });

// Without an exact match, a dictionary serves when the wanted language begins with its name:
// "en-US" begins with "en", but not the other way round. Later dictionaries are put in front, so
// "zh" is found before "z".
test.each([
  ["en-US", ["en", "es"], "en"],
  ["en", ["en-US"], ""],
  ["pt-BR", ["en", "es"], ""],
  ["zh-CN", ["z", "zh"], "zh"],
])("of the languages for %s among %s serves %j", (lang, languages, served) => {
  const langDict = languages.map((name) => dictionary(name));
  expect(create({ lang, langDict }).text("bar", "play")).toBe(served);
});

test("texts are replaced by the label, and added by the key", () => {
  // The second "en" replaces the whole "bar" of the first, while addDict() below changes "play"
  // alone and leaves "stop".
  const plugin = create({ lang: "en", langDict: [dictionary("en"), dictionary("en", "Start")] });
  plugin.addDict({ bar: { play: "Go" }, menu: { open: "Open" } }, "en");
  plugin.addDict({ bar: { play: "Los" } }, "de");
  const texts = ["play", "stop", "pause"].map((key) => plugin.text("bar", key));
  expect(texts).toEqual(["Go", "Stop", ""]);
  expect(plugin.text("menu", "open")).toBe("Open");
});

// Both players get the same object. The first one writes to its own copy of the map, so the second
// still reads "en".
test("what one player adds to a dictionary reaches no other", () => {
  const langDict = [dictionary("en")];
  create({ lang: "en", langDict }).addDict({ bar: { play: "Go" } }, "en");
  expect(create({ lang: "en", langDict }).text("bar", "play")).toBe("en");
});
