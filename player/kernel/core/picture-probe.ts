import type { Logger } from "#logging";
import { readAscii } from "#player/base";

/** Files begin with a description of their tracks, unless it lies at their end. */
const HEAD_SIZE = 65_536;

/** By the first bytes of a file: what names the codec of its pictures. */
const codecNames: [head: RegExp, name: RegExp][] = [
  // The CodecID of a Matroska track: element 0x86, and a length of one byte.
  [/^.E\xdf\xa3/s, /\x86[\x81-\xff](V_[A-Z][\w/]+)/],
  // The sample entry of an MP4 track. Single images are the chapters or the cover of a sound.
  [/^.{4}ftyp/s, /vide.*?stsd.{12}(?!jpeg|png )(\w{4})/s],
];

function findPictureCodec(head: string): string | undefined {
  const [, name] = codecNames.find(([begin]) => begin.test(head)) ?? [];
  return name?.exec(head)?.[1];
}

/** An element that can't decode a film's pictures plays its sound: this tells whether it has any. */
export class PictureProbe {
  private request: AbortController | undefined;

  constructor(private readonly logger: Logger) {}

  /** Calls back for a file with pictures. A new start ends the one before. */
  start(url: string, onFound: (codec: string) => void): void {
    this.stop();
    const request = new AbortController();
    this.request = request;
    readHead(url, request.signal).then(
      (head) => {
        const codec = findPictureCodec(head);
        this.logger.i("picture-probe", url, codec);
        if (codec && !request.signal.aborted) onFound(codec);
      },
      // A host may allow elements alone to read it.
      (failure) => this.logger.i("picture-probe", url, failure),
    );
  }

  stop(): void {
    this.request?.abort();
    this.request = undefined;
  }
}

async function readHead(url: string, signal: AbortSignal): Promise<string> {
  const { body } = await fetch(url, { signal });
  const reader = body?.getReader();
  let head = "";
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
    head += readAscii(part.value, 0, Math.min(part.value.length, HEAD_SIZE - head.length));
    if (head.length >= HEAD_SIZE) break;
  }
  await reader?.cancel();
  return head;
}
