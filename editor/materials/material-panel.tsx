import { useAtomValue } from "jotai";
import { useEffect, useRef } from "react";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { cn } from "#ui";
import { PanelHeader } from "../shared/panel-header.tsx";
import { useClickOutside } from "../shared/use-click-outside.ts";
import {
  type BrollViewRequest,
  brollPanelOpenAtom,
  materialPanelAtom,
  onViewBroll,
} from "../state/material.ts";
import { BrollTypeConfig } from "./broll-types.ts";
import { LONGEST_QUERY } from "./search-field.tsx";
import { SoundSearch } from "./sound-search.tsx";
import { VisualSearch } from "./visual-search.tsx";

const close = () => store.set(brollPanelOpenAtom, false);

interface MaterialPanelProps {
  /** Moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** Found material for a word of the transcript, beside the side panel; nothing while it is closed. */
export function MaterialPanel({ onSeek }: MaterialPanelProps) {
  const { brollPanel: isOpen, brollPanelDefaultWidth: width } = useAtomValue(materialPanelAtom);
  const request = useAtomValue(onViewBroll);
  const panel = useRef<HTMLDivElement>(null);
  useClickOutside(panel, ({ target }) => {
    // Entries of a menu may ask for other material.
    const isMenuItem = target instanceof Element && target.closest('[role="menuitem"]');
    if (isOpen && !isMenuItem) close();
  });
  useEffect(() => close, []);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its field has the focus when Escape is pressed
    <div
      ref={panel}
      onKeyDown={({ key }) => {
        if (key === "Escape") close();
      }}
      onTransitionEnd={({ target, currentTarget }) => {
        if (target === currentTarget) currentTarget.querySelector("input")?.focus();
      }}
      style={{ width: isOpen ? width : 0 }}
      // It waits until there is room for it.
      className={cn(
        "h-full shrink-0 overflow-hidden",
        isOpen && "transition-[width] delay-300 duration-0",
      )}
    >
      {isOpen && request && (
        <div style={{ width }} className="h-full border-l">
          <MaterialSearch
            key={`${request.type} ${request.wordId} ${request.selectedWordsText}`}
            request={request}
            onSeek={onSeek}
          />
        </div>
      )}
    </div>
  );
}

interface MaterialSearchProps extends MaterialPanelProps {
  request: BrollViewRequest;
}

function MaterialSearch({ request, onSeek }: MaterialSearchProps) {
  const { t } = useTranslation();
  const { type, word, selectedWordsText } = request;
  const firstQuery = (selectedWordsText || word.text.trim()).slice(0, LONGEST_QUERY);
  const title = t(BrollTypeConfig[type].title);
  return (
    <section aria-label={title} className="flex size-full flex-col">
      <PanelHeader title={title} />
      {type === "audio" ? (
        <SoundSearch request={request} firstQuery={firstQuery} />
      ) : (
        <VisualSearch request={request} type={type} firstQuery={firstQuery} onSeek={onSeek} />
      )}
    </section>
  );
}
