import { memo, type SyntheticEvent, type UIEvent, useState } from "react";
import { cutIntoSentences } from "#app/contract";
import { cn } from "#ui";

interface ScriptTextProps {
  /** The text at the beginning. What the user types isn't led back here. */
  script: string;
  label: string;
  /** In UTF-16 code units. */
  maxLength: number;
  onChange: (text: string) => void;
}

/** A script that can be edited in place, with a paragraph for each sentence. */
export function ScriptText({ script, label, maxLength, onChange }: ScriptTextProps) {
  const [scroll, setScroll] = useState({ isAtTop: true, isAtEnd: false });
  const followScroll = ({ currentTarget }: UIEvent) => {
    const { scrollTop, scrollHeight, clientHeight } = currentTarget;
    setScroll({
      isAtTop: scrollTop === 0,
      isAtEnd: scrollHeight - clientHeight - scrollTop < 1,
    });
  };

  const read = ({ currentTarget: block }: SyntheticEvent<HTMLElement>) => {
    const text = textOf(block);
    const kept = cutText(text, maxLength);
    if (kept !== text) {
      block.textContent = kept;
      getSelection()?.selectAllChildren(block);
      getSelection()?.collapseToEnd();
    }
    onChange(kept);
  };

  const fade = "pointer-events-none absolute inset-x-0 h-12 from-container to-transparent";
  return (
    <div className="relative">
      {/* biome-ignore lint/a11y/useSemanticElements: a text area has no paragraphs */}
      <div
        role="textbox"
        tabIndex={0}
        aria-multiline
        aria-label={label}
        contentEditable="plaintext-only"
        suppressContentEditableWarning
        spellCheck={false}
        className="h-[calc(100vh-400px)] overflow-y-auto whitespace-pre-wrap wrap-anywhere py-3 text-sm outline-none"
        onInput={read}
        onScroll={followScroll}
      >
        <Paragraphs script={script} />
      </div>
      <div className={cn(fade, "top-0 bg-linear-to-b", scroll.isAtTop && "hidden")} />
      <div className={cn(fade, "bottom-0 bg-linear-to-t", scroll.isAtEnd && "hidden")} />
    </div>
  );
}

/** Drawn once: from then on the text belongs to the user. */
const Paragraphs = memo(({ script }: { script: string }) =>
  cutIntoSentences(script).map((sentence, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a sentence has no identity but its place
    <p key={index} dir="auto" className="mb-2">
      {sentence}
    </p>
  )),
);

/** The text as it was typed: white space stands in the paragraphs, a line break may be an element. */
function textOf(node: Node): string {
  if (node instanceof Text) return node.data;
  if (node instanceof HTMLBRElement) return "\n";
  return Array.from(node.childNodes, textOf).join("");
}

/** As much as fits, without half a character at the end. */
function cutText(text: string, maxLength: number): string {
  if (text.length <= maxLength) return text;
  const isCutWithin = /[\uD800-\uDBFF]/.test(text.charAt(maxLength - 1));
  return text.slice(0, isCutWithin ? maxLength - 1 : maxLength);
}
