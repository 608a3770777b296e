import { createReadStream } from "node:fs";
import { createInterface } from "node:readline";
import { text } from "node:stream/consumers";
import { startProgram } from "../jobs/start-program.ts";

/** Sounds as the speaking program writes them, by the names that the word times' model has for them. */
const phones = Object.entries({
  tʃ: "CH",
  dʒ: "JH",
  aɪ: "AY",
  aʊ: "AW",
  eɪ: "EY",
  oʊ: "OW",
  ɔɪ: "OY",
  əl: "AH L",
  ɜː: "ER",
  ɚ: "ER",
  i: "IY",
  u: "UW",
  ɑ: "AA",
  ɔ: "AO",
  æ: "AE",
  a: "AE",
  ʌ: "AH",
  ə: "AH",
  ɐ: "AH",
  ᵻ: "IH",
  ɪ: "IH",
  ʊ: "UH",
  ɛ: "EH",
  e: "EH",
  o: "OW",
  ɒ: "AA",
  ɹ: "R",
  r: "R",
  ɾ: "D",
  θ: "TH",
  ð: "DH",
  ʃ: "SH",
  ʒ: "ZH",
  ŋ: "NG",
  j: "Y",
  h: "HH",
  ɡ: "G",
  x: "K",
  ʔ: "T",
  p: "P",
  b: "B",
  t: "T",
  d: "D",
  k: "K",
  f: "F",
  v: "V",
  s: "S",
  z: "Z",
  m: "M",
  n: "N",
  l: "L",
  w: "W",
});

/** All ways to say each word: those of the dictionary, else as the speaking program says it. */
export async function findPronunciations(
  words: ReadonlySet<string>,
  dictionary: string,
  signal: AbortSignal,
): Promise<Map<string, string[]>> {
  const found = new Map<string, string[]>();
  // Line by line, as it has 130,000 of them: "word(2) W ER D".
  for await (const line of createInterface(createReadStream(dictionary))) {
    const space = line.indexOf(" ");
    const word = line.slice(0, space).replace(/\(\d+\)$/, "");
    if (!words.has(word)) continue;
    found.set(word, [...(found.get(word) ?? []), line.slice(space + 1)]);
  }
  for (const word of words) {
    if (found.has(word)) continue;
    const args = ["-q", "--ipa", "-v", "en-us", "--", word];
    const program = startProgram("espeak-ng", args, signal);
    const ipa = await text(program.stdout);
    await program.ended;
    found.set(word, [phonesOf(ipa)]);
  }
  return found;
}

function phonesOf(ipa: string): string {
  const names: string[] = [];
  let rest = ipa;
  while (rest) {
    const phone = phones.find(([sign]) => rest.startsWith(sign));
    if (phone) names.push(phone[1]);
    rest = rest.slice(phone?.[0].length ?? 1);
  }
  return names.join(" ") || "AH";
}
