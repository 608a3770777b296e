import type { Logger } from "#logging";
import { SAMPLES_PER_FRAME } from "../../codecs/aac/object-types.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { AudioHelper } from "./audio-helper.ts";

const TAG = "slient-audio";

/** Keeps silence running under software-decoded video, whose clock is the audio. */
export class SilentAudioFiller {
  /** Seconds; -1 before the first fill. */
  private nextFillTime = -1;

  constructor(private readonly logger: Logger) {}

  reset(): void {
    this.nextFillTime = -1;
  }

  /** Fills up to the end of the video samples, or to the first sound before that. */
  update(audioTrack: AudioTrack, videoTrack: VideoTrack): void {
    const { samples, inputTimescale } = videoTrack;
    const first = samples.at(0);
    if (!first) return;
    let start = Math.max(0, first.dts / inputTimescale);
    let originStart = first.originDTS / inputTimescale;
    const shownLast = samples.reduce((last, sample) => (sample.pts >= last.pts ? sample : last));
    let end = (shownLast.pts + (shownLast.duration ?? 0)) / inputTimescale;
    // Silence from the last time may still wait here.
    const firstSound = audioTrack.samples.find(({ isFill }) => !isFill);
    if (firstSound) end = Math.min(end, firstSound.dts / audioTrack.inputTimescale);

    if (this.nextFillTime === -1) {
      this.nextFillTime = start;
    } else {
      originStart += this.nextFillTime - start;
      start = this.nextFillTime;
    }
    const frame = SAMPLES_PER_FRAME / audioTrack.samplerate;
    const count = Math.max(0, Math.ceil((end - start) / frame));
    if (count === 0) return;
    this.logger.i(TAG, `fill cnt: ${count}@${start} duration: ${end - start}`);
    this.nextFillTime = AudioHelper.fillAACFrameByCount(
      this.logger,
      audioTrack,
      start,
      count,
      originStart,
    );
  }
}
