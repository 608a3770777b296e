import { useAtomValue } from "jotai";
import {
  type PointerEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from "react";
import { useLatest } from "#app";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { cn, ScrollArea } from "#ui";
import type { ClipId } from "../../model/clip-id.ts";
import { useFollowPointer } from "../../shared/use-follow-pointer.ts";
import { useSize } from "../../shared/use-size.ts";
import { selectedClipsAtom } from "../../state/model.ts";
import { unitLengthAtom } from "../../state/timeline.ts";
import { GUTTER, MAIN_ROW_HEIGHT } from "../scale/sizes.ts";
import { useTimelineDragManager } from "./drag-manager.ts";
import { DragPreview } from "./drag-preview.tsx";
import { heightOf, isFrontOnTop, type Row } from "./rows.ts";
import { TrackRow } from "./track-row.tsx";
import { useTrim } from "./use-trim.ts";

interface TracksContainerProps {
  rows: readonly Row[];
  contentLeft: number;
  contentWidth: number;
  /** Of the view. */
  width: number;
  /** The element that scrolls up and down. */
  listRef: RefObject<HTMLDivElement | null>;
  /** Gets the time at which no clip was pressed, in seconds. */
  onSeek: (time: number) => void;
}

/** Clips are drawn by such pieces of the timeline, so that most scrolling only moves what is there. */
const DRAWN_PIECE = 256;
/** Milliseconds after which the list shows the row of a newly selected clip. */
const FOLLOW_SELECTION_AFTER = 300;

/** All tracks, one above the other. */
export function TracksContainer({
  rows,
  contentLeft,
  contentWidth,
  width,
  listRef,
  onSeek,
}: TracksContainerProps) {
  const scale = useAtomValue(unitLengthAtom);
  const [selected] = useAtomValue(selectedClipsAtom);
  const list = () => listRef.current ?? { scrollTop: 0, clientHeight: 0 };
  const context = useLatest({ rows, contentLeft, contentWidth, list });
  const { dragged, pressClip } = useTimelineDragManager(context);
  const { trimmed, pressEdge } = useTrim(context);
  const followPointer = useFollowPointer();
  const film = rows.find(({ kind }) => kind === "main");
  useShownFilm(film, listRef);
  useShownSelection(selected, rows, listRef);
  useShownNewClip(rows, listRef);

  const pressEmptyPlace = ({ button, target, currentTarget }: PointerEvent) => {
    const isWithin = target instanceof Element && currentTarget.contains(target);
    if (button !== 0 || !isWithin || target.closest("[data-clip]")) return;
    store.set(selectedClipsAtom, []);
    const { left } = currentTarget.getBoundingClientRect();
    followPointer({
      onMove: () => {},
      onRelease: ({ clientX }) => {
        const time = (clientX - left + contentLeft - GUTTER) / scale;
        if (time > 0) onSeek(time);
      },
    });
  };

  const start = contentLeft - GUTTER;
  const drawnFrom = Math.floor(start / DRAWN_PIECE) * DRAWN_PIECE;
  const drawnTo = drawnFrom + (Math.ceil(width / DRAWN_PIECE) + 1) * DRAWN_PIECE;
  return (
    <ScrollArea ref={listRef} className="[container-type:size] min-h-0 flex-1">
      <div
        onPointerDown={pressEmptyPlace}
        style={{ height: heightOf(rows) }}
        className={cn(
          "relative min-h-[100cqh] select-none overflow-clip",
          dragged && "**:cursor-grabbing",
          dragged && !dragged.landing && "**:cursor-not-allowed",
        )}
      >
        {film?.clips.length === 0 && <EmptyFilmHint top={film.top} />}
        <div style={{ transform: `translateX(${-start}px)` }} className="absolute inset-y-0 left-0">
          {rows.map((row) => (
            <TrackRow
              key={`${row.kind}_${row.trackIndex}`}
              {...row}
              scale={scale}
              drawnFrom={drawnFrom}
              drawnTo={drawnTo}
              selectedIndex={indexIn(row, selected)}
              draggedIndex={indexIn(row, dragged?.id)}
              trimmedIndex={indexIn(row, trimmed?.id)}
              trimmedClip={indexIn(row, trimmed?.id) < 0 ? undefined : trimmed?.clip}
              pressClip={pressClip}
              pressEdge={pressEdge}
            />
          ))}
          {dragged && <DragPreview {...dragged} scale={scale} />}
        </div>
      </div>
    </ScrollArea>
  );
}

function EmptyFilmHint({ top }: { top: number }) {
  const { t } = useTranslation();
  return (
    <p
      style={{ top, height: MAIN_ROW_HEIGHT }}
      className="absolute inset-x-7 flex items-center justify-center rounded-sm border border-dashed text-foreground-tertiary text-sm"
    >
      {t("Restore words in the transcript to see the film here")}
    </p>
  );
}

/** Keeps the rows on both sides of the film in sight, in a list of any height, until something else was shown. */
function useShownFilm(film: Row | undefined, listRef: RefObject<HTMLDivElement | null>): void {
  const height = useSize(listRef)?.height;
  const lastTop = useRef(0);
  const show = useEffectEvent(() => {
    const list = listRef.current;
    if (!list || !film) return;
    // A higher list may have moved by itself, as it can't be scrolled as far.
    const expectedTop = Math.min(lastTop.current, list.scrollHeight - list.clientHeight);
    if (Math.abs(list.scrollTop - expectedTop) > 1) return;
    list.scrollTop = film.top - (list.clientHeight - film.height) / 2;
    lastTop.current = list.scrollTop;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each height has its place
  useLayoutEffect(() => show(), [height]);
}

/** Scrolls to the row of a newly selected clip. */
function useShownSelection(
  selected: ClipId | undefined,
  rows: readonly Row[],
  listRef: RefObject<HTMLDivElement | null>,
): void {
  const show = useEffectEvent(() => {
    const row = rows.find((candidate) => indexIn(candidate, selected) >= 0);
    if (row && listRef.current) scrollToRow(listRef.current, row);
  });
  useEffect(() => {
    if (!selected) return;
    const timer = setTimeout(() => show(), FOLLOW_SELECTION_AFTER);
    return () => clearTimeout(timer);
  }, [selected]);
}

/** Scrolls to the row in which a clip has been laid: it may lie behind the film. */
function useShownNewClip(rows: readonly Row[], listRef: RefObject<HTMLDivElement | null>): void {
  const before = useRef(rows);
  useEffect(() => {
    const countBefore = ({ kind, trackIndex }: Row) =>
      before.current.find((row) => row.kind === kind && row.trackIndex === trackIndex)?.clips
        .length ?? 0;
    const row = rows.find((candidate) => candidate.clips.length > countBefore(candidate));
    before.current = rows;
    if (row && listRef.current) scrollToRow(listRef.current, row);
  }, [rows, listRef]);
}

function scrollToRow(list: HTMLElement, { kind, top, height }: Row): void {
  const { scrollTop, clientHeight } = list;
  // Above the film, or below it; the film itself is always shown.
  const [first, last] = isFrontOnTop(kind)
    ? [scrollTop, scrollTop + clientHeight - MAIN_ROW_HEIGHT]
    : [scrollTop + MAIN_ROW_HEIGHT, scrollTop + clientHeight];
  const bottom = top + height;
  if (kind === "main" || (top >= first && bottom <= last)) return;
  list.scrollTo({ top: isFrontOnTop(kind) ? top : bottom - clientHeight, behavior: "smooth" });
}

/** Position of a clip in the row; −1 when it lies on another. */
function indexIn({ kind, trackIndex }: Row, id: ClipId | undefined): number {
  return id?.trackType === kind && id.trackIndex === trackIndex ? id.clipIndex : -1;
}
