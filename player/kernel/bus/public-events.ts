import { EventEmitter } from "events";
import { KEvents } from "#player/base";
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

/** An ordinary emitter, but for an error that nobody listens for: it is dropped. */
export class PublicEmitter {
  private readonly emitter = new EventEmitter().setMaxListeners(0);

  on<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): void {
    this.emitter.on(event, listener);
  }

  once<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): void {
    this.emitter.once(event, listener);
  }

  prependListener<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): void {
    this.emitter.prependListener(event, listener);
  }

  prependOnceListener<Event extends PublicEvent>(
    event: Event,
    listener: PublicListener<Event>,
  ): void {
    this.emitter.prependOnceListener(event, listener);
  }

  off<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): void {
    this.emitter.off(event, listener);
  }

  removeAllListeners(event?: PublicEvent): void {
    if (event === undefined) this.emitter.removeAllListeners();
    else this.emitter.removeAllListeners(event);
  }

  listeners(event: PublicEvent) {
    return this.emitter.listeners(event);
  }

  listenerCount(event: PublicEvent): number {
    return this.emitter.listenerCount(event);
  }

  /** Answers whether anybody listens. */
  emit<Event extends PublicEvent>(event: Event, payload: PublicPayload<Event>): boolean {
    return this.listenerCount(event) > 0 && this.emitter.emit(event, payload);
  }
}
