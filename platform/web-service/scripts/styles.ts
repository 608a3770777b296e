import type { ScriptStyle } from "#app/contract";
import { quotationsIn } from "../pictures/quotations.ts";
import { type Hook, hooks } from "./phrases.ts";

/** An own style, as the user describes it. */
export interface StyleText {
  title: string;
  custom_content: string;
}

/** Their texts are keys of the text catalogue. */
const builtIn: Record<Hook, { title: string; title_extra: string }> = {
  question: {
    title: "Question first",
    title_extra: "Opens with a question that your audience may ask itself",
  },
  problem: {
    title: "Problem and solution",
    title_extra: "Opens with what annoys, then shows the way out",
  },
  story: { title: "Little story", title_extra: "Opens with a scene from everyday life" },
  news: { title: "Fresh news", title_extra: "Opens with an announcement" },
};

export const builtInStyles: ScriptStyle[] = hooks.map((hook) => ({
  id: hook,
  hook,
  ...builtIn[hook],
}));

/** What a style means for a script. */
export interface Manner {
  /** Heading of the scripts; absent when each has that of its hook. */
  title?: string;
  /** In all ways when absent. */
  hook?: Hook;
  /** Said word for word, at the very beginning and end. */
  opening?: string;
  closing?: string;
}

/** Words of a description that ask for a hook. */
const wishes: [Hook, RegExp][] = [
  ["question", /question|ask|pergunt|提问|问题开头|疑问/iu],
  ["problem", /problem|pain|solution|soluç|痛点|解决|烦恼/iu],
  ["story", /story|stories|narrat|histór|conto|故事|叙/iu],
  ["news", /news|announce|offer|sale|discount|novidade|oferta|desconto|消息|优惠|促销/iu],
];
/** Before a quotation: it is wanted at the end. */
const atEnd =
  /\b(?:end|ends|ending|clos\w*|finish\w*|last|termin\w*|fim|final\w*)\b|结尾|最后|结束/iu;

/** Reads the user's description: what it asks for by name, and what it quotes. */
export function readManner({ title, custom_content: content }: StyleText): Manner {
  const manner: Manner = { title, hook: wishes.find(([, words]) => words.test(content))?.[0] };
  for (const { before, words } of quotationsIn(content)) {
    manner[atEnd.test(before) ? "closing" : "opening"] = words;
  }
  return manner;
}
