import { expect, test } from "vitest";
import { buildPack } from "./build-pack.ts";
import { Q18nUtils } from "./catalogue.ts";
import { entryHash } from "./messages.ts";
import { builtInPack } from "./pack.ts";

const { language = [], textList = [] } = builtInPack;

test("the hash is the one that stored packs were made with", () => {
  // printf '<<text:>>Cancel<<desc:>>' | openssl md5 -binary | base64
  expect(entryHash("Cancel")).toBe("Mq6z2q4sXkUN5gBsm1DRWA==");
});

test("every built-in text is there in every language, with the same parameters and spans", () => {
  const slots = (text: string) => (text.match(/\{\w+\}|<\/?\w+>/g) ?? []).sort();
  const faulty = textList.filter(({ text }) => {
    const [english = ""] = text;
    return (
      text.length !== language.length ||
      text.some(
        (translation) => !translation.trim() || `${slots(translation)}` !== `${slots(english)}`,
      )
    );
  });
  expect(faulty).toEqual([]);
  expect(new Set(textList.map(({ key }) => key)).size).toBe(textList.length);
});

test("no text stands in two files", () => {
  const hashes = textList.map(({ hash }) => hash);
  const repeated = textList.filter(({ hash }, index) => hashes.indexOf(hash) < index);
  expect(repeated).toEqual([]);
});

test("screens find texts by their source text or dotted key", () => {
  const q18n = new Q18nUtils({ locale: "pt-BR", messages: builtInPack });
  expect(q18n.getText("Sign in")).toBe("Entrar");
  expect(q18n.getText("event.cny.generating")).toContain("Festival da Primavera");
  expect(q18n.getText("home.hero.slogan", { locale: "en" })).toBe(
    "Create <highlight>Viral</highlight> Videos Easily",
  );
});

test("a reworded English text is found by its old source text", () => {
  const pack = buildPack([{ Old: { en: "New", zh: "新", "pt-BR": "Novo" } }]);
  expect(pack.textList).toEqual([
    {
      key: expect.stringMatching(/^q_\d{7}$/),
      hash: entryHash("Old"),
      text: ["New", "新", "Novo"],
      tags: [],
    },
  ]);
});
