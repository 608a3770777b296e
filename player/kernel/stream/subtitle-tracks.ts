import type { Logger } from "#logging";
import { type Destroyable, failureMessage, KEvents } from "#player/base";
import type { SubtitleLoadedData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import type { PlaylistLevel } from "../source/level.ts";
import { keepCueStyles } from "./cue-styles.ts";
import { parseWebVtt, type WebVttCue } from "./webvtt.ts";

const TAG = "subtitle";

const LATE_PICTURE_SEC = 5;
/** The media tell a little differently in each fragment where the stream's times lie. */
const SAME_TIME_SEC = 0.1;

type Parts = Pick<KernelContext, "evt" | "logger" | "streamTime" | "video">;

interface Entry {
  track: TextTrack;
  style: string;
  /** The cues of the track, by their text. */
  known: Map<string, WebVttCue[]>;
}

/** Shows the subtitles of a source in text tracks of the media element. */
export class SubtitleTrackController implements Destroyable {
  /** -1 while no subtitles are shown. */
  selected = -1;
  private readonly logger: Logger;
  /** An element keeps its text tracks for good, so that those of the source before serve again. */
  private entries: Entry[] = [];
  private usedCount = 0;
  private styleElement: HTMLStyleElement | undefined;
  /** Pieces that came before the stream has told its times. */
  private early: SubtitleLoadedData[] = [];
  private readonly listening = new AbortController();
  private readonly parsed: Destroyable;

  constructor(private readonly context: Parts) {
    this.logger = context.logger;
    this.parsed = context.evt.on(KEvents.PARSED_DATA, ({ expired }) => {
      if (!expired) for (const piece of this.early.splice(0)) this.parseVTTs(piece);
    });
    const { signal } = this.listening;
    context.video.textTracks.addEventListener("change", () => this.onChange(), { signal });
  }

  addTracks(tracks: readonly PlaylistLevel[]): void {
    for (const { default: isDefault } of tracks) {
      const index = this.usedCount++;
      this.entries[index] ??= {
        track: this.context.video.addTextTrack("subtitles"),
        style: "",
        known: new Map(),
      };
      this.entries[index].track.mode = isDefault ? "showing" : "hidden";
      if (isDefault) this.selected = index;
    }
  }

  select(index: number): void {
    const { context, entries, selected: prevLevel } = this;
    this.early = [];
    this.removeStyle();
    const entry = index < this.usedCount ? entries[index] : undefined;
    if (index !== prevLevel) {
      const before = entries[prevLevel];
      if (before) before.track.mode = "hidden";
    }
    this.selected = entry ? index : -1;
    if (entry) {
      this.applyStyle(entry.style);
      entry.track.mode = "showing";
    }
    context.evt.emit(KEvents.SUBTITLE_TRACK_SWITCHED, { level: this.selected, prevLevel });
  }

  /** Adds what a piece of the selected track says, as soon as it can be timed. */
  parseVTTs(piece: SubtitleLoadedData): void {
    const lead = this.streamLead(piece.start);
    if (lead === undefined) this.early.push(piece);
    else this.addCues(piece.data, lead);
  }

  private addCues(data: Uint8Array, lead: number): void {
    const entry = this.entries[this.selected];
    if (!entry) return;
    try {
      const { cues, style } = parseWebVtt(data, ({ stream, local }) => stream - local - lead);
      withCues(entry.track, () => {
        for (const cue of cues) addCue(entry, cue);
      });
      const added = style && keepCueStyles(style);
      if (!added || entry.style.includes(added)) return;
      entry.style += `${added}\n`;
      this.applyStyle(entry.style);
    } catch (failure) {
      this.logger.w(TAG, "unreadable subtitles.", failureMessage(failure));
    }
  }

  /** For a new load: the tracks are empty and unused. */
  reset(): void {
    this.logger.i(TAG, "reset");
    for (const entry of this.entries) {
      const { track } = entry;
      withCues(track, () => {
        // The list itself gets shorter with each of them.
        for (const cue of Array.from(track.cues ?? [])) track.removeCue(cue);
      });
      track.mode = "hidden";
      entry.style = "";
      entry.known.clear();
    }
    this.usedCount = 0;
    this.selected = -1;
    this.early = [];
    this.removeStyle();
  }

  destroy(): void {
    this.parsed.destroy();
    this.listening.abort();
    this.reset();
    this.entries = [];
  }

  /** The viewer may choose in the element's own menu. */
  private onChange(): void {
    const { selected: prevLevel } = this;
    const level = this.entries.findLastIndex(({ track }) => track.mode === "showing");
    if (level === prevLevel) return;
    this.selected = level;
    this.logger.i(TAG, "subtitle switching");
    this.context.evt.emit(KEvents.SUBTITLE_TRACK_SWITCHED, { level, prevLevel });
  }

  /** How far the stream's times are ahead of the element's. Its first picture may come a little late. */
  private streamLead(start: number): number | undefined {
    for (const time of [start, start + LATE_PICTURE_SEC]) {
      const streamTime = this.context.streamTime.getStreamTime(time);
      if (streamTime !== undefined) return streamTime - time;
    }
    return undefined;
  }

  private applyStyle(style: string): void {
    if (!style) return;
    this.styleElement ??= document.head.appendChild(document.createElement("style"));
    this.styleElement.textContent = style;
  }

  private removeStyle(): void {
    this.styleElement?.remove();
    this.styleElement = undefined;
  }
}

/** A disabled track hides its cues even from us. */
function withCues(track: TextTrack, change: () => void): void {
  const { mode } = track;
  if (mode === "disabled") track.mode = "hidden";
  change();
  if (mode === "disabled") track.mode = mode;
}

/**
 * A cue that reaches over the end of a piece comes with the next one again. Of one that was cut there, each
 * piece has a part.
 */
function addCue({ track, known }: Entry, added: WebVttCue): void {
  const { id, startTime, endTime, text } = added;
  const sameText = known.get(text) ?? [];
  const isKnown = sameText.some(
    (cue) =>
      Math.abs(cue.startTime - startTime) < SAME_TIME_SEC &&
      Math.abs(cue.endTime - endTime) < SAME_TIME_SEC,
  );
  if (isKnown) return;
  known.set(text, sameText);
  sameText.push(added);
  const cue = new VTTCue(startTime, endTime, text);
  cue.id = id;
  track.addCue(cue);
}
