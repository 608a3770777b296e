import { SentenceSplitter } from "#app/contract";
import { type Language, languageOf, secondsToSay } from "./language.ts";
import { type Hook, hooks, phrases } from "./phrases.ts";
import type { Manner } from "./styles.ts";

export interface Brief {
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

export interface WrittenScript {
  title: string;
  text: string;
  language: Language;
  /** What it tells first. */
  description: string;
}

/** Of the whole length: a long description of the audience is shortened to it. */
const audienceShare = 1 / 3;

/**
 * Scripts out of the user's own sentences, framed by a few phrases. Each opens and ends in another way,
 * and begins with another sentence.
 */
export function writeScripts(brief: Brief, count: number): WrittenScript[] {
  const { subject, details, audience, manner, duration } = brief;
  const language = brief.language ?? languageOf(`${subject} ${details}`);
  const { hooks: openings, closings, ...frame } = phrases[language];
  const facts = readFacts(details, language);
  const space = language === "zh" || language === "ja" ? "" : " ";

  return Array.from({ length: count }, (_, index) => {
    const [hook, variant] = wayOf(manner.hook, index);
    const [title, ...ways] = openings[hook];
    const opening = manner.opening ?? fill(ways[variant], { subject: withoutEnd(subject) });
    const closing = manner.closing ?? closings[index % closings.length] ?? "";
    const named = space ? audience : audience.replace(/\s*,\s*/g, "、");
    const group = withoutEnd(shorten(named, duration * audienceShare));
    const address = group && fill(frame.audience, { audience: group });

    const first = Math.floor((index * facts.length) / count);
    const ordered = [...facts.slice(first), ...facts.slice(0, first)];
    let room = duration - secondsToSay(opening + closing + address);
    const fits = (sentence: string) => secondsToSay(sentence) <= room;
    const told = ordered.filter((sentence) => {
      if (!fits(sentence)) return false;
      room -= secondsToSay(sentence);
      return true;
    });
    if (told.length === 0) told.push(withEnd(shorten(ordered[0] ?? "", room), language));
    const again = told.slice(0, -1).find(fits);
    const reminder = again && fill(frame.again, { sentence: again });

    const sentences = [opening, ...told, address, reminder, closing].filter(Boolean);
    return {
      title: manner.title ?? title,
      text: sentences.join(space),
      language,
      description: told[0] ?? "",
    };
  });
}

/** Its own way for each script, or two openings in turn when the style asks for one way. */
function wayOf(wanted: Hook | undefined, index: number): [Hook, 0 | 1] {
  const turn = Math.floor(index / hooks.length) % 2 === 0 ? 0 : 1;
  return wanted ? [wanted, index % 2 === 0 ? 0 : 1] : [hooks[index % hooks.length] ?? "news", turn];
}

/** "1. ", "- " and the like before an entry of a list. */
const bullet = /^\s*(?:[-–•*]|\d+[.)、])\s*/u;

/** The sentences of the details. Each line has its own. */
function readFacts(details: string, language: Language): string[] {
  const sentences = details
    .split("\n")
    .flatMap((line) => SentenceSplitter(line.replace(bullet, "")))
    .map((sentence) => withEnd(sentence, language));
  return [...new Set(sentences)];
}

const endMarks = /[\s.?!;。？！；]+$/u;
const withoutEnd = (text: string) => text.trim().replace(endMarks, "");

function withEnd(text: string, language: Language): string {
  if (!text || endMarks.test(text)) return text;
  return text + (language === "zh" || language === "ja" ? "。" : ".");
}

/** As much of a text as can be said in so many seconds, up to a comma where there is one. */
function shorten(text: string, seconds: number): string {
  if (secondsToSay(text) <= seconds) return text;
  for (const parts of [text.split(/(?<=[,，、:：])/u), text.split(/(?<=\s)/u), [...text]]) {
    let head = "";
    for (const part of parts) {
      if (secondsToSay(head + part) > seconds) break;
      head += part;
    }
    if (head) return head.replace(/[\s,，、:：]+$/u, "");
  }
  return "";
}

function fill(phrase: string, values: Record<string, string>): string {
  return phrase.replace(/\{(\w+)\}/g, (_, name: string) => values[name] ?? "");
}
