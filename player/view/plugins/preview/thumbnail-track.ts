/*
 * Loads a thumbnail track and looks up cues in it. The request field holds the controller of the
 * current load, and a load may store cues or report errors just as long as its own controller is
 * still there. That keeps a slow, outdated answer from replacing a newer one.
 */
import { findThumbnail, parseThumbnails, type ThumbnailCue } from "./thumbnail-cues.ts";

const TIMEOUT_MS = 10_000;

/** The thumbnails of one film. A new load ends the one before. */
export class ThumbnailTrack {
  private cues: ThumbnailCue[] = [];
  private request: AbortController | undefined;

  constructor(private readonly onError: (error: unknown) => void) {}

  get hasPreview(): boolean {
    return this.cues.length > 0;
  }

  getImgByTime(seconds: number): ThumbnailCue | undefined {
    return findThumbnail(this.cues, seconds);
  }

  async load(address: string): Promise<void> {
    // Old thumbnails go at once, so there are none while the new track loads or if it fails.
    this.clear();
    const request = new AbortController();
    this.request = request;
    try {
      const signal = AbortSignal.any([request.signal, AbortSignal.timeout(TIMEOUT_MS)]);
      const answer = await fetch(address, { signal });
      if (!answer.ok) throw new Error(`${address} answers ${answer.status}`);
      // The signal covers the body too, so a slow download also ends at the timeout.
      const text = await answer.text();
      if (this.request === request) this.cues = parseThumbnails(text, address);
    } catch (error) {
      // An abort by clear or by a newer load isn't reported, since the field has changed by then.
      // A timeout is.
      if (this.request === request) this.onError(error);
      // The rest of an unwanted answer isn't loaded.
      request.abort();
    }
  }

  clear(): void {
    this.request?.abort();
    this.request = undefined;
    this.cues = [];
  }
}
