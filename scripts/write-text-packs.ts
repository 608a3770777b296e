// Writes the text packs of the static-content network, one for each language, where the local one
// serves them: `node --import tsx scripts/write-text-packs.ts`.
import { mkdirSync, writeFileSync } from "node:fs";
import { buildShippedPack } from "../i18n/build-pack.ts";

/** Its last two parts are the project number and the pack id. */
const packs = new URL(
  "../platform/web-service/static-content/files/texts/1001/lumora/",
  import.meta.url,
);

const { language, textList, ...header } = buildShippedPack();

mkdirSync(packs, { recursive: true });
language.forEach((locale, position) => {
  const translated = textList.map(({ text, ...entry }) => ({ ...entry, text: [text[position]] }));
  const pack = JSON.stringify({ ...header, language: [locale], textList: translated });
  writeFileSync(new URL(`${locale}.json`, packs), pack);
});
