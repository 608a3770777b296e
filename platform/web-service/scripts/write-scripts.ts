import { SHORTENED_WORDS } from "#app/contract";
import { type Language, languageOf, secondsToSay } from "./language.ts";
import { listAudiences } from "./list-audiences.ts";
import { withoutBullets } from "./list-bullets.ts";
import { type Hook, hooks, phrases } from "./phrases.ts";
import { spokenSentences } from "./spoken-sentences.ts";
import type { Manner } from "./styles.ts";
import { takeInTurn } from "./take-in-turn.ts";

interface Brief {
  subject: string;
  details: string;
  /** May be empty. */
  audience: string;
  /** Absent: the one that the brief is written in. */
  language?: Language;
  manner: Manner;
  /** Of the spoken script, in seconds. */
  duration: number;
}

interface WrittenScript {
  title: string;
  text: string;
  language: Language;
  /** What it tells first. */
  description: string;
}

/** The part of the length that the audience may take, and that the details have in any case. */
const SHARE = 1 / 3;

/**
 * Scripts out of the user's own sentences, framed by a few phrases. Each opens and ends in another way,
 * and tells another sentence first.
 */
export function writeScripts(brief: Brief, count: number): WrittenScript[] {
  const { subject, details, manner, duration } = brief;
  const language = brief.language ?? languageOf(`${subject} ${details}`);
  const { again, closings, ...frame } = phrases[language];
  const openings = takeInTurn(openingsOf(language, manner.hook));
  const endings = takeInTurn(closings);
  const facts = readFacts(details, language);
  // Half of one would say something else.
  const wholeAudiences = headOf(brief.audience.split(AFTER_MARK), duration * SHARE);
  const audience = listAudiences(wholeAudiences, language);
  const address = audience && fill(frame.audience, { audience });

  return Array.from({ length: count }, (_, index) => {
    const { title, opening } = openings.next().value;
    const start = [manner.opening, withEnd(fill(opening, { subject }), language)];
    const end = [endings.next().value, manner.closing];

    const first = Math.floor((index * facts.length) / count);
    const ordered = [...facts.slice(first), ...facts.slice(0, first)];
    let room = duration - secondsToSay([...start, address, ...end].join(" "));
    const fits = (sentence: string) => secondsToSay(sentence) <= room;
    const told = ordered.filter((sentence) => {
      if (!fits(sentence)) return false;
      room -= secondsToSay(sentence);
      return true;
    });
    if (told.length === 0) {
      const part = shorten(ordered[0] ?? "", Math.max(room, duration * SHARE));
      told.push(withEnd(part, language));
    }
    const repeated = told.slice(0, -1).find(fits);
    const reminder = repeated && fill(again, { sentence: repeated });

    return {
      title: manner.title ?? title,
      text: joinSentences([...start, ...told, address, reminder, ...end], language),
      language,
      description: told[0] ?? "",
    };
  });
}

/** All ways to open a script, or those of one hook. Another hook comes before a second way. */
function openingsOf(language: Language, wanted: Hook | undefined) {
  const chosen = wanted ? [wanted] : hooks;
  const ways = chosen.map((hook) => phrases[language].hooks[hook]);
  return [
    ...ways.map(([title, opening]) => ({ title, opening })),
    ...ways.map(([title, , opening]) => ({ title, opening })),
  ];
}

const hasBlanks = (language: Language) => language !== "zh" && language !== "ja";

/** The sentences of the details. Each line has its own, but "Includes:" goes on with the next. */
function readFacts(details: string, language: Language): string[] {
  const sentences = spokenSentences(withoutBullets(details).replace(/([:：])\s*\n\s*/g, "$1 "))
    .map((sentence) => withEnd(sentence, language))
    .map(withCapital);
  return [...new Set(sentences)];
}

/** But not "iPhone" or "www.lumora.example". */
const withCapital = (sentence: string) =>
  sentence.replace(
    /^\p{Ll}+(?=[\s,-]|[.!?]*$)/u,
    (word) => word.charAt(0).toUpperCase() + word.slice(1),
  );

/** After these a text would go on. */
const OPEN_END = /[\s,，、:：;；/]+$/u;
/** Also within a quotation. */
const ENDED = /[.?!。？！]["'”’»)\]」』）]*\s*$/u;

function withEnd(text: string, language: Language): string {
  const whole = text.replace(OPEN_END, "");
  if (!whole || ENDED.test(whole)) return whole;
  return whole + (hasBlanks(language) ? "." : "。");
}

/** Also where a language has no blanks, one stands behind a Latin mark: "Inc.180" would be one word. */
function joinSentences(sentences: (string | undefined)[], language: Language): string {
  let text = "";
  for (const sentence of sentences) {
    if (!sentence) continue;
    const isParted = text !== "" && (hasBlanks(language) || /[.?!;]$/.test(text));
    text += (isParted ? " " : "") + sentence;
  }
  return text;
}

/** Where details go on in small letters, a dot parts sentences, but not behind these words. */
const BEFORE_INNER_DOT = String.raw`(?:^|[\s(])(?:${SHORTENED_WORDS}|[Mm]ax|[Mm]in|etc|usw|ft|[Ii]nc|Ltd|Co)`;

/** What parts a sentence, but not a number, nor "e.g.". */
const AFTER_MARK = new RegExp(
  String.raw`(?<=[,:;](?!\d)|/(?=\s)|[，、：；\n]|[^.\s]{2}(?<!${BEFORE_INNER_DOT})\.(?=\s+\p{Ll}))`,
  "u",
);

/** As much of a text as can be said in so many seconds, up to a comma where there is one. */
function shorten(text: string, seconds: number): string {
  if (secondsToSay(text) <= seconds) return text;
  const ways = [text.split(AFTER_MARK), text.split(/(?<=\s)/u), [...text]];
  return ways.map((parts) => headOf(parts, seconds)).find(Boolean) ?? "";
}

/** As many parts as can be said in so many seconds. */
function headOf(parts: readonly string[], seconds: number): string {
  let head = "";
  for (const part of parts) {
    if (secondsToSay(head + part) > seconds) break;
    head += part;
  }
  return head.replace(OPEN_END, "");
}

function fill(phrase: string, values: Record<string, string>): string {
  return phrase.replace(/\{(\w+)\}/g, (_, name: string) => values[name] ?? "");
}
