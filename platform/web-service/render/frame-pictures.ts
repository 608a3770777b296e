import { PaddingAreaOptionsType, POSITIONING_COVER, pictureSize, place, type Size } from "#draft";
import type { PictureAsset, Scene } from "#platform/render-engine/drawing";
import type { SourceFile } from "./draft-files.ts";
import { FilmReader, type FilmSource } from "./film-reader.ts";
import { ForwardReaders } from "./forward-readers.ts";
import type { DecodedPicture } from "./pixels.ts";

/** A stretch of a source that is seen in a stretch of the film. */
interface Shot {
  /** Under which the engine looks for its picture. */
  id: string;
  played: PictureAsset["played"];
  /** The source second of its first picture, and how many pass in each second of the film. */
  from: number;
  speed: number;
  source: FilmSource;
  /** The size of the picture in its file. */
  natural: Size;
}

/** Films behind a sharper blur than this part of the frame show their details there. */
const SOFT_BLUR = 0.005;

/** Gives the pictures that the frames of a scene are made of, for frames in their order. */
export class FramePictures {
  readonly #scene: Scene;
  readonly #shots: Shot[];
  readonly #readers: ForwardReaders<FilmSource, FilmReader>;

  /** @param files by the addresses of the draft */
  constructor(
    scene: Scene,
    frame: Size,
    files: ReadonlyMap<string, SourceFile>,
    signal: AbortSignal,
  ) {
    this.#scene = scene;
    const assets = [...scene.mainTrack, ...scene.subTracks, ...scene.stickers];
    this.#shots = assets.flatMap((asset) => shotsOf(asset, frame, files));
    this.#readers = new ForwardReaders((source, time) => new FilmReader(source, time, signal));
  }

  async at(seconds: number): Promise<Map<string, DecodedPicture>> {
    const wanted = this.#shots
      .filter(({ played }) => this.#scene.times.isShownAt(played, seconds))
      .map((shot) => ({ ...shot, time: shot.from + (seconds - shot.played.start) * shot.speed }));
    const readers = this.#readers.take(wanted);
    const pictures = wanted.map(async ({ id, time, natural: { width, height } }, index) => {
      const pixels = await readers[index]?.at(time);
      return pixels ? [[id, { width, height, pixels }] as const] : [];
    });
    return new Map((await Promise.all(pictures)).flat());
  }

  stop(): void {
    this.#readers.stop();
  }
}

/** The asset's own picture, and the one behind it if its background names one. */
function shotsOf(asset: PictureAsset, frame: Size, files: ReadonlyMap<string, SourceFile>): Shot[] {
  const { id, address, isStill, played, source, padding } = asset;
  const shot = (name: string, from: string, shownAs: (picture: Size) => Size): Shot[] => {
    const { path, picture, start = 0, firstPicture = 0 } = files.get(from) ?? {};
    if (!path || !picture) return [];
    const { colours, primaries, isHighRange } = picture;
    const size = reduced(picture, shownAs(picture));
    const still = { from: 0, speed: 0 };
    return [
      {
        id: name,
        played,
        ...still,
        natural: picture,
        source: { path, start, firstPicture, colours, primaries, isHighRange, size },
      },
    ];
  };
  const speed = (source.end - source.start) / (played.end - played.start);
  const moving = isStill ? {} : { from: source.start, speed };
  const own = shot(id, address, (picture) => sizeOnFrame(asset, picture, frame));
  const { currentType, image } = padding ?? {};
  const behind = currentType === PaddingAreaOptionsType.IMAGE ? (image?.path ?? "") : "";
  return [
    ...own.map((one) => ({ ...one, ...moving })),
    ...shot(`${id}_bg_video`, behind, (picture) => pictureSize(picture, frame, POSITIONING_COVER)),
  ];
}

/** How large an asset's picture is seen, also where it fills the frame behind itself. */
function sizeOnFrame(asset: PictureAsset, picture: Size, frame: Size): Size {
  const { padding, positioningMethod, transform } = asset;
  const { currentType, currentFrameBlurOptions: blur } = padding ?? {};
  const isBehindItself = padding !== undefined && currentType === PaddingAreaOptionsType.FRAME;
  if (isBehindItself && (blur?.gaussianBlurRadius ?? 0) < SOFT_BLUR) return picture;
  return place(pictureSize(picture, frame, positioningMethod), frame, transform);
}

/** No larger than it is shown, which saves most of the work with it. */
function reduced(picture: Size, shown: Size): Size {
  const { width, height } = picture;
  const scale = Math.max(Math.abs(shown.width) / width, Math.abs(shown.height) / height);
  const part = Math.min(1, scale);
  return {
    width: Math.max(1, Math.ceil(width * part)),
    height: Math.max(1, Math.ceil(height * part)),
  };
}
