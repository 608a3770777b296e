import { AbstractDestroyable, KEvents, StreamType } from "#player/base";
import type { KernelBus, KernelEvents } from "../bus/kernel-events.ts";

/**
 * Compares the media of pictures and of sound that come apart: up to the next discontinuity, all tracks
 * of a stream count time alike. `onKnown` hears once by how many seconds the sound is played too early.
 */
export class MediaClock extends AbstractDestroyable {
  /** Where the stream's time 0 lies on the element's timeline, by discontinuity counter. */
  private readonly zeros = {
    [StreamType.MAIN]: new Map<number, number>(),
    [StreamType.AUDIO]: new Map<number, number>(),
  };

  constructor(
    evt: KernelBus,
    private readonly onKnown: (sec: number) => void,
  ) {
    super();
    this.owned.push(evt.as("follow-up").on(KEvents.PARSING_DATA, (data) => this.compare(data)));
  }

  private compare({ expired, frag, segments }: KernelEvents["parsingData"]): void {
    const [segment] = segments;
    const type = frag?.type;
    if (expired || !segment || !frag || !type || type === StreamType.SUBTITLE) return;
    const { main, audio } = this.zeros;
    const own = this.zeros[type];
    if (!own.has(frag.cc)) own.set(frag.cc, segment.startPTS - segment.originFirstPTS);
    const pictures = main.get(frag.cc);
    const sound = audio.get(frag.cc);
    if (pictures === undefined || sound === undefined) return;
    this.destroy();
    this.onKnown(pictures - sound);
  }
}
