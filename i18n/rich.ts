import { cloneElement, isValidElement, type ReactNode } from "react";

/** A text, or its pieces when it holds tagged spans. */
export type RichText = string | ReactNode[];

/** Tag name to what shows the span's content. */
export type RichHandlers = Readonly<Record<string, (content: RichText) => ReactNode>>;

/** Hands the spans of a text such as "Create <b>more</b>" to the handlers of their names. */
export function renderSpans(text: string, handlers: RichHandlers = {}): RichText {
  if (Object.keys(handlers).length === 0) return text;
  const pieces: ReactNode[] = [];
  const add = (piece: ReactNode) =>
    pieces.push(isValidElement(piece) ? cloneElement(piece, { key: pieces.length }) : piece);
  let end = 0;
  for (const span of text.matchAll(/<(\w+)>(.*?)<\/\1>/g)) {
    const [whole, name = "", content = ""] = span;
    if (span.index > end) add(text.slice(end, span.index));
    const handler = Object.hasOwn(handlers, name) ? handlers[name] : undefined;
    add(handler ? handler(renderSpans(content, handlers)) : content);
    end = span.index + whole.length;
  }
  if (pieces.length === 0) return text;
  if (end < text.length) add(text.slice(end));
  return pieces;
}
