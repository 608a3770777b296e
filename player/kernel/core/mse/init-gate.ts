import { Decoder } from "#player/base";
import type { LoadEndPayload, ParsingInitSegmentPayload } from "#player/pipeline";
import type { KernelEvents } from "../../bus/kernel-events.ts";
import type { KernelContext } from "../../context/kernel-context.ts";

type Tracks = ParsingInitSegmentPayload["tracks"];
type ParsedMedia = KernelEvents["parsingData"];

/**
 * Holds media back until every track is described: sound and pictures may come as streams of their
 * own, and one of them may be described later than the other.
 */
export class InitGate {
  /** All that is known since the last reset. */
  private tracks: Tracks = {};
  private isReady = false;
  private parked: ParsedMedia[] = [];
  private endCount = 0;

  constructor(
    private readonly context: Pick<KernelContext, "config" | "logger" | "mse" | "stat">,
  ) {}

  /** Answers all tracks once none is missing. */
  describe(added: Tracks): Tracks | undefined {
    const { config, logger, stat } = this.context;
    // New pictures replace both kinds of old ones.
    const known = added.video || added.rawVideo ? { audio: this.tracks.audio } : this.tracks;
    const tracks: Tracks = { ...known, ...added };
    if (!tracks.audio) delete tracks.audio;
    this.tracks = tracks;
    const needsVideo = config.videoEnabled !== false && stat.decoder === Decoder.buildin;
    const needsAudio = config.audioEnabled !== false;
    const isPartial = (needsVideo && !tracks.video) || (needsAudio && !tracks.audio);
    this.isReady = !stat.avSeparated || !isPartial;
    logger.i("kernel-base-mse", "init segment ready: ", this.isReady, Object.keys(tracks));
    return this.isReady ? tracks : undefined;
  }

  /** What can go on now, in the order that it came. */
  pass(media?: ParsedMedia): ParsedMedia[] {
    if (media) this.parked.push(media);
    return this.isReady ? this.parked.splice(0) : [];
  }

  /** Answers whether all streams of the source have ended. */
  end(payload: LoadEndPayload): boolean {
    this.endCount++;
    if (!this.context.stat.avSeparated || this.endCount > 1) return true;
    payload.preventFollowUp = true;
    return false;
  }

  /** The streams go on from another place. */
  restart(): void {
    this.endCount = 0;
  }

  /** Other tracks follow. */
  reset(): void {
    this.tracks = {};
    this.isReady = !this.context.stat.avSeparated;
    for (const { segments } of this.parked.splice(0)) this.context.mse?.skip(segments);
    this.endCount = 0;
    this.context.logger.i("kernel-base-mse", "reset initSegment ready: ", this.isReady);
  }
}
