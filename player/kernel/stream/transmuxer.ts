/*
 * Passes the player's orders on to one controller, which is picked when the object is made and
 * does the actual loading. The init method first listens for the detected demuxer type, which it
 * stores in the context, and then starts the controller. The other methods hand their arguments
 * over; choosing an audio or subtitle track has an effect only while the context lists such
 * tracks.
 */
import { AbstractDestroyable, KEvents } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { MultipartController } from "./multipart-controller.ts";
import { SingleController } from "./single-controller.ts";
import type { SourceController } from "./source-controller.ts";

const TAG = "transmuxer";

/** From the address of a source to its segments on the bus, whatever the source is made of. */
export class Transmuxer extends AbstractDestroyable {
  private readonly controller: SourceController;

  constructor(private readonly context: KernelContext) {
    super();
    // The choice is made once, so stat.multipart has to be settled before this constructor runs.
    const Controller = context.stat.multipart ? MultipartController : SingleController;
    this.controller = new Controller(context);
    this.owned.push(this.controller);
  }

  init(): void {
    const { context } = this;
    // The listener has to be there before the controller starts, or a type announced during its
    // init would not reach the context.
    this.owned.push(
      context.evt.as("pipeline").on(KEvents.DEMUXER_DETECTED, ({ type }) => {
        context.demuxerType = type;
        const { box, isLive } = context.stat;
        context.logger.i(TAG, "demuxer detected, box:", box, " isLive:", isLive);
      }),
    );
    this.controller.init();
  }

  get loadedUntil(): number | undefined {
    return this.controller.loadedUntil;
  }

  loadSource(): void {
    this.controller.loadSource();
  }

  setDownloadEnabled(enabled = true): void {
    this.controller.setDownloadEnabled(enabled);
  }

  reconnect(onBack: () => void): void {
    // A controller may have no reconnect; then nothing happens and onBack is not called.
    this.controller.reconnect?.(onBack);
  }

  seek(sec: number, keyframeOnly?: boolean, inBuffer = false): void {
    this.controller.seek(sec, keyframeOnly, inBuffer);
  }

  setCurrentLevel(index: number): void {
    this.controller.setCurrentLevel(index);
  }

  setNextLevel(index: number): void {
    this.controller.setManualNextLevel(index);
  }

  setAudioTrack(index: number): void {
    if (this.context.lctx.audioTracks.length > 0) this.controller.setAudioTrack(index);
  }

  setSubtitleTrack(index: number): void {
    if (this.context.lctx.subtitleTracks.length > 0) this.controller.setSubtitleTrack(index);
  }

  onAbrLevelsUpdated(): void {
    this.controller.onAbrLevelsUpdated();
  }
}
