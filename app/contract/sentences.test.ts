/*
 * Runs a table of texts through both ways of cutting: one must give the listed sentences, trimmed,
 * the other must give pieces that add up to the text again. The rows set marks that end a sentence
 * beside marks that don't, as in numbers, addresses, short forms and quotations.
 */
import { expect, test } from "vitest";
import { cutIntoSentences, SentenceSplitter } from "./sentences.ts";

// Only a repeated mark counts as one: "!!!" stays whole, while "?!" is cut into "Why?" and "!". A
// small letter after a dot doesn't settle the matter: "no sign-up. see" is cut because its
// sentence began small too, "5 min. walk" isn't.
test.each([
  ["Buy now!!! Limited offer.", ["Buy now!!!", "Limited offer."]],
  ["Why?! Because.", ["Why?", "!", "Because."]],
  ["Line one。Line two；rest", ["Line one。", "Line two；", "rest"]],
  ["Wait... It costs 3.50, says Dr. Lee.", ["Wait...", "It costs 3.50, says Dr. Lee."]],
  ["See lumora.example. J. Smith does!", ["See lumora.example.", "J. Smith does!"]],
  ["It costs 5. Buy it", ["It costs 5.", "Buy it"]],
  [
    "Open at 8 a.m. on Mondays. Till 5 p.m. Hurry",
    ["Open at 8 a.m. on Mondays.", "Till 5 p.m.", "Hurry"],
  ],
  ["Heavy? No. It's no. 1", ["Heavy?", "No.", "It's no. 1"]],
  ["Ca. 5 kg inkl. Kabel. Ab dem 3. Mai", ["Ca. 5 kg inkl. Kabel.", "Ab dem 3. Mai"]],
  [
    "Acme Inc. was first. It weighs 2 oz. and fits. “Great!”, says Ann. Ph.D. only",
    ["Acme Inc. was first.", "It weighs 2 oz. and fits.", "“Great!”, says Ann.", "Ph.D. only"],
  ],
  [
    "no sign-up. see lumora.example/?page=2. it's free",
    ["no sign-up.", "see lumora.example/?page=2.", "it's free"],
  ],
  ["Open Mon.-Fri. 8 a.m. - 6 p.m. Tel. 555", ["Open Mon.-Fri. 8 a.m. - 6 p.m.", "Tel. 555"]],
  ["Abre às 8h de seg. a sex., na Av. Sul. Vem", ["Abre às 8h de seg. a sex., na Av. Sul.", "Vem"]],
  ["« Génial ! » dit-il. Oui", ["« Génial ! » dit-il.", "Oui"]],
  ["Try a big city, e.g. London. It's near", ["Try a big city, e.g. London.", "It's near"]],
  ["Für alle, d. h. Gäste, z. B. mit Tee. Neu", ["Für alle, d. h. Gäste, z. B. mit Tee.", "Neu"]],
  ["5 min. walk. Tel.: 555. Piso 2.º C", ["5 min. walk.", "Tel.: 555.", "Piso 2.º C"]],
  ['"좋아요!"라고 말합니다. 지금', ['"좋아요!"라고 말합니다.', "지금"]],
  ["「最高！」と評判です。安い", ["「最高！」と評判です。", "安い"]],
  ["One line.\n- another", ["One line.", "- another"]],
  [" \n ", []],
])("%j has the sentences %j", (text, sentences) => {
  expect(SentenceSplitter(text)).toEqual(sentences);
  // Trimming hides a lost or doubled space from the check above; the joined pieces show it. The
  // last row is one piece of white space here and no sentence there.
  expect(cutIntoSentences(text).join("")).toBe(text);
});
