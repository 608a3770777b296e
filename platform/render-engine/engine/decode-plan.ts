import type {
  DecodeTimespan,
  EngineDecodeProject,
  EngineDecodeProjects,
  EngineDecodeTimeline,
  EngineVector,
} from "#editor-kernel/contract";
import type { PictureAsset, Scene, SourceAsset } from "../scene/scene.ts";
import { Deletable, KeyedMap, Vector } from "./engine-objects.ts";

/** Frames of the decode plan for each second. */
const FRAME_RATE = 25;

/** Tells the kernel which assets are seen between which frame points. */
export class DecodeProjectList extends Deletable implements EngineDecodeProjects {
  readonly main: EngineDecodeProject;
  readonly templates: KeyedMap<EngineDecodeProject>;

  constructor(scene: Scene) {
    super();
    this.main = decodeProject([...scene.mainTrack, ...scene.subTracks, ...scene.stickers]);
    // The kernel knows the media of a template from the draft.
    this.templates = new KeyedMap(new Map(scene.templates.map((key) => [key, decodeProject([])])));
  }
}

function decodeProject(pictures: PictureAsset[]): EngineDecodeProject {
  return {
    frameRate: FRAME_RATE,
    videoAssets: new Vector(
      pictures.map(({ id, played }) => ({
        assetId: id,
        inPoint: framePoint(played.start),
        outPoint: framePoint(played.end),
      })),
    ),
    videoMaterials: new Vector(),
    audioMaterials: new Vector(),
  };
}

/** Rounded, so that the end of one clip is exactly the start of the next in spite of binary fractions. */
function framePoint(seconds: number): number {
  return Number((seconds * FRAME_RATE).toFixed(6));
}

type Timelines = EngineVector<EngineDecodeTimeline>;

/** Which span of which source is seen when, one timeline for each list of the draft. */
export function videoTimelines({ mainTrack, subTracks, stickers }: Scene): Timelines {
  return timelines(
    spansOfPictures(mainTrack, true),
    spansOfPictures(subTracks),
    spansOfPictures(stickers),
  );
}

/** Which span of which source is heard when. Muted clips too, so that they sound at once when unmuted. */
export function audioTimelines({ mainTrack, subTracks, sounds }: Scene): Timelines {
  const films = (assets: PictureAsset[]) => assets.filter(({ isStill }) => !isStill);
  return timelines(
    spansOfPictures(films(mainTrack), true),
    spansOfPictures(films(subTracks)),
    sounds.map((sound) => span(sound, false, false)),
  );
}

function timelines(...lists: DecodeTimespan[][]): Timelines {
  return new Vector(lists.map((spans) => ({ assetsDecodeTimespan: new Vector(spans) })));
}

function spansOfPictures(assets: PictureAsset[], onMainTrack = false): DecodeTimespan[] {
  return assets.map((asset) => span(asset, asset.isStill, onMainTrack));
}

function span(asset: SourceAsset, isSingleImage: boolean, onMainTrack: boolean): DecodeTimespan {
  const { id, address, source, played } = asset;
  return {
    assetPath: address,
    referenceId: id,
    assetClipRange: { ...source },
    playRange: { ...played },
    isSingleImage,
    onMainTrack,
  };
}
