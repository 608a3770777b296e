import { Store } from "../../base/store.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";

/** Seconds. */
interface Progress {
  currentTime: number;
  /** Not a number until it is known, infinite for a live stream. */
  duration: number;
  buffered: { st: number; ed: number };
}

const nothing = { st: 0, ed: 0 };

/** How far the film is, and how far it is loaded. */
export class ProgressContext extends Store<Progress> {
  /** Ends the listening. */
  readonly destroy: () => void;

  constructor(private readonly player: WebPlayer) {
    super(readProgress(player));
    const readTime = () => this.update({ currentTime: player.currentTime });
    const readDuration = () => this.update({ duration: player.duration });
    this.destroy = listen(player, {
      "attribute:change:src": () => this.update({ currentTime: 0, duration: 0, buffered: nothing }),
      // The first that is heard of another source: until then the element has the last film.
      emptied: () => this.update(readProgress(player)),
      loadeddata: readDuration,
      durationchange: readDuration,
      timeupdate: readTime,
      seeking: readTime,
      progress: () => this.update({ buffered: firstBuffered(player) ?? this.state.buffered }),
    });
  }

  readonly seek = (seconds: number): void => {
    if (this.player.duration === Number.POSITIVE_INFINITY) return;
    this.player.currentTime = seconds;
    this.update({ currentTime: this.player.currentTime });
  };
}

/** The shares of a film that are played and loaded. A live stream is as long as what is loaded. */
export function percentagesOf({ currentTime, duration, buffered }: Progress) {
  const whole = Number.isFinite(duration) && duration !== 0 ? duration : buffered.ed;
  const share = (seconds: number) => (whole > 0 ? (seconds / whole) * 100 : 0);
  return { currentTimePercent: share(currentTime), bufferedPercent: share(buffered.ed) };
}

function readProgress(player: WebPlayer): Progress {
  const { currentTime, duration } = player;
  return { currentTime, duration, buffered: firstBuffered(player) ?? nothing };
}

function firstBuffered({ buffered }: WebPlayer) {
  return buffered?.length ? { st: buffered.start(0), ed: buffered.end(0) } : undefined;
}
