import type { BMVideoProjectModel } from "#draft";
import type { Scene, SourceAsset } from "#platform/render-engine/drawing";
import type { SourceFile } from "./draft-files.ts";
import { SAMPLE_RATE, type SoundSource } from "./sound-reader.ts";

/** A stretch of a sound, in samples of the film. */
export interface SoundClip {
  id: string;
  source: SoundSource;
  /** The source second of its first sample. */
  from: number;
  start: number;
  end: number;
  volume: number;
  /** It fades in from here: from silence, or from the volume of the clip whose source it plays on. */
  volumeBefore: number;
  fadeIn: number;
  fadeOut: number;
}

interface Effects {
  volume: number;
  /** In seconds. */
  fadeIn: number;
  fadeOut: number;
}

const SILENT: Effects = { volume: 0, fadeIn: 0, fadeOut: 0 };
/** Seconds in which a cut sound comes, goes or changes its volume, so that it doesn't click. */
const CUT = 0.005;
/** Sums of times may be off by this. */
const TIME_ERROR = 1e-4;

/** Everything of a draft that is heard. */
export function soundClipsOf(
  draft: BMVideoProjectModel,
  scene: Scene,
  files: ReadonlyMap<string, SourceFile>,
): SoundClip[] {
  const effects = effectsOf(draft);
  const films = [...scene.mainTrack, ...scene.subTracks].filter(({ isStill }) => !isStill);
  const isJoined = (before: SourceAsset, after: SourceAsset) =>
    before.address === after.address &&
    Math.abs(before.played.end - after.played.start) < TIME_ERROR &&
    Math.abs(before.source.end - after.source.start) < TIME_ERROR &&
    !effects.get(before.id)?.fadeOut &&
    !effects.get(after.id)?.fadeIn;
  const heard = [...films, ...scene.sounds].filter(({ id, address, played }) => {
    const { channels = 0 } = files.get(address) ?? {};
    return channels > 0 && played.end > played.start && (effects.get(id) ?? SILENT).volume > 0;
  });
  const endings = new Map<number, SourceAsset[]>();
  for (const asset of heard) {
    const moment = momentOf(asset.played.end);
    endings.set(moment, [...(endings.get(moment) ?? []), asset]);
  }
  /** Those whose sources each clip plays on. */
  const joined = heard.map((asset) => {
    const moment = momentOf(asset.played.start);
    const ended = [moment - 1, moment, moment + 1].flatMap((near) => endings.get(near) ?? []);
    return ended.filter((other) => isJoined(other, asset));
  });
  const playedOn = new Set(joined.flat());
  return heard.map((asset, index) => {
    const { id, address, source, played } = asset;
    const file = files.get(address);
    const { path = "", start: fileStart = 0, firstPicture = 0, channels = 0 } = file ?? {};
    const { volume, ...fades } = effects.get(id) ?? SILENT;
    const [start, end] = [samples(played.start), samples(played.end)];
    const [before] = joined[index] ?? [];
    const fadeIn = fades.fadeIn || CUT;
    const fadeOut = fades.fadeOut || (playedOn.has(asset) ? 0 : CUT);
    // Two fades that don't fit get half of the clip each. The short ones of a cut take no room.
    const room = fades.fadeIn > 0 && fades.fadeOut > 0 ? (end - start) / 2 : end - start;
    return {
      id,
      start,
      end,
      volume,
      volumeBefore: (before && effects.get(before.id)?.volume) ?? 0,
      from: source.start,
      source: {
        path,
        start: fileStart,
        firstPicture,
        channels: Math.min(2, channels),
        speed: speedOf(asset),
      },
      fadeIn: Math.min(room, samples(fadeIn)),
      fadeOut: Math.min(room, samples(fadeOut)),
    };
  });
}

function effectsOf(draft: BMVideoProjectModel): Map<string, Effects> {
  const { trackAssets = [], subTrackAssets = [], audioAssets = [] } = draft;
  const effects = new Map<string, Effects>();
  for (const { base } of [...trackAssets, ...subTrackAssets]) {
    const volume = base?.isMute ? 0 : (base?.volume ?? 0);
    effects.set(String(base?.base?.id), { ...SILENT, volume });
  }
  for (const { base } of audioAssets) {
    const { volume = 0, fadeInDuration = 0, fadeOutDuration = 0 } = base ?? {};
    effects.set(String(base?.base?.id), {
      volume,
      fadeIn: fadeInDuration,
      fadeOut: fadeOutDuration,
    });
  }
  return effects;
}

/** Rounded to what a number of samples can tell apart, so that an untouched speed is exactly 1. */
function speedOf({ source, played }: SourceAsset): number {
  const speed = (source.end - source.start) / (played.end - played.start);
  return Math.abs(speed - 1) < TIME_ERROR ? 1 : Number(speed.toFixed(6));
}

/** Times that are equal but for an error lie in the same moment or in neighbours. */
const momentOf = (seconds: number) => Math.round(seconds / (10 * TIME_ERROR));

const samples = (seconds: number) => Math.round(seconds * SAMPLE_RATE);
