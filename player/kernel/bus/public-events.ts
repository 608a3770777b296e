import { KEvents, TypedEmitter } from "#player/base";
import type { KernelEvents } from "./kernel-events.ts";

/** What the callers of a kernel can listen to. */
export const Events = {
  REPORT: KEvents.REPORT,
  ERROR: KEvents.ERROR,
  LEVEL_SWITCHING: KEvents.LEVEL_SWITCHING,
  LEVEL_SWITCHED: KEvents.LEVEL_SWITCHED,
  LEVEL_SWITCH_PLAYING: KEvents.LEVEL_SWITCH_PLAYING,
  LEVEL_SWITCH_FAILED: KEvents.LEVEL_SWITCH_FAILED,
  AUDIO_TRACK_SWITCHING: KEvents.AUDIO_TRACK_SWITCHING,
  AUDIO_TRACK_SWITCHED: KEvents.AUDIO_TRACK_SWITCHED,
  AUDIO_TRACK_UPDATED: KEvents.AUDIO_TRACK_UPDATED,
  SUBTITLE_TRACK_SWITCHED: KEvents.SUBTITLE_TRACK_SWITCHED,
  MANIFEST_PARSED: KEvents.MANIFEST_PARSED,
  LEVEL_UPDATED: KEvents.LEVEL_UPDATED,
  LOAD_END: KEvents.LOAD_END,
  VIDEO_RENDERER_CHANGE: KEvents.VIDEO_RENDERER_CHANGE,
  SCREENSHOT: KEvents.SCREENSHOT,
} as const;

/** With those that older callers know by their plain names. */
export type PublicEvent =
  | (typeof Events)[keyof typeof Events]
  | typeof KEvents.AUDIO_TRACK_SWITCH_FAILED
  | typeof KEvents.H265_DETECTED
  | typeof KEvents.AB_LOOP_ENDED;

/** Events whose payload means something inside the kernel only. */
type WithoutPayload = typeof KEvents.LOAD_END;

export type PublicPayload<Event extends PublicEvent> = Event extends WithoutPayload
  ? undefined
  : KernelEvents[Event];

export type PublicListener<Event extends PublicEvent> = (payload: PublicPayload<Event>) => void;

export type PublicEvents = { [Event in PublicEvent]: PublicPayload<Event> };

export class PublicEmitter extends TypedEmitter<PublicEvents> {}
