import {
  BMAssetMediaType,
  type BMTemplateModel,
  type BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  getTransitionCompensation,
  PaddingAreaOptionsType,
  type TimeRangeModel,
  type VideoAssetModel,
} from "#draft";
import { DecodeAssetType, type DecodeMaterial, mediaAddress } from "#editor-kernel/contract";
import { EditSceneVideoProjectBuilder } from "../../draft/builders/project-builder.ts";
import { modelDefaults } from "../../draft/constants.ts";
import { deepCopy } from "../../draft/deep-copy.ts";
import { logger } from "../../util/log.ts";
import { EPSILON } from "../../vocabulary/tolerances.ts";

const TAG = "[ProjectModelState]";

type Asset = { path?: string; base?: { base?: VideoAssetModel } };

interface AssetOutline {
  assetId: string;
  path?: string;
  previewURL?: string;
  clipRange: TimeRangeModel | undefined;
  /** The played time. */
  realRange: TimeRangeModel;
}

/** Answers questions about the draft that a player shows. The draft isn't copied. */
export class ProjectModelStateImpl {
  private draft: BMVideoProjectModel | undefined;
  private changedTimestamp = 0;
  /** By id; the first one counts. */
  private readonly assets = new Map<string, Asset>();
  private readonly clips = new Map<string, BMVideoTrackAssetModel>();
  private readonly mainTrackIndexes = new Map<string, number>();

  setVideoProjectModel(draft: BMVideoProjectModel): void {
    this.draft = draft;
    this.changedTimestamp = performance.now();
    const {
      trackAssets = [],
      subTrackAssets = [],
      templateAssets = [],
      audioAssets = [],
      stickerAssets = [],
    } = draft;
    index(this.clips, [...trackAssets, ...subTrackAssets]);
    this.mainTrackIndexes.clear();
    for (const [at, clip] of trackAssets.entries()) this.mainTrackIndexes.set(idOf(clip), at);
    const templated = templateAssets.flatMap(({ assets = [] }) => assets);
    const others = [...audioAssets, ...stickerAssets, ...subTrackAssets, ...templated];
    index(this.assets, [...trackAssets, ...others]);
  }

  /** When the draft was last set, in milliseconds on the page's clock. */
  get projectChangedTimestamp(): number {
    return this.changedTimestamp;
  }

  /** Where the asset's medium is read from; "" for none. */
  getAssetPath(assetId: string): string {
    return mediaAddress(this.assets.get(assetId) ?? {});
  }

  getAssetMediaType(assetId: string): BMAssetMediaType {
    return this.clips.get(assetId)?.mediaType ?? BMAssetMediaType.ASSET_MEDIA_TYPE_UNKNOWN;
  }

  /** The part of the source that an asset shows, transitions included. */
  getAssetCompensateClipRange(assetId: string): TimeRangeModel | undefined {
    const source = this.assets.get(assetId)?.base?.base;
    if (!source) return undefined;
    let { startTime = 0, endTime = 0 } = source.clipRange ?? {};
    const clip = this.clips.get(assetId);
    if (clip) {
      const previous = this.draft?.trackAssets?.[this.indexOfMainTrackAsset(assetId) - 1];
      const { compensateLeft, compensateRight } = getTransitionCompensation(clip, previous);
      if (compensateLeft > EPSILON || compensateRight > EPSILON) {
        const before = Math.min(startTime, compensateLeft);
        startTime -= before;
        endTime += compensateRight + compensateLeft - before;
        const text = `asset ${assetId} compensated clip range ${startTime} to ${endTime}`;
        if (endTime > (source.duration ?? 0)) logger.w(TAG, text);
        else logger.i(TAG, text);
      }
    }
    return { startTime, endTime };
  }

  /** The picture that a main-track clip has behind it. */
  getBackgroundImagePath(assetId: string): string | undefined {
    const clip = this.draft?.trackAssets?.[this.indexOfMainTrackAsset(assetId)];
    const options = clip?.base?.paddingAreaOptions;
    const isImage = options?.currentType === PaddingAreaOptionsType.IMAGE;
    return isImage ? options.image?.path : undefined;
  }

  isTemplateBackgroundVideo(assetId: string, templateKey: string | undefined): boolean {
    return this.templatesOf(templateKey).some(({ assets = [] }) =>
      assets.some(
        ({ base }) =>
          String(base?.base?.id) === assetId &&
          base?.externalAssetId === modelDefaults.BG_VIDEO_EXTERNAL_ASSET_ID,
      ),
    );
  }

  getTemplateBackgroundVideoDecodeAssets(
    frameRate: number,
    templateKey: string | undefined,
  ): DecodeMaterial[] {
    const { BG_VIDEO_EXTERNAL_ASSET_ID, SUB_VIDEO_EXTERNAL_ASSET_ID } = modelDefaults;
    const wanted: unknown[] = [BG_VIDEO_EXTERNAL_ASSET_ID, SUB_VIDEO_EXTERNAL_ASSET_ID];
    return this.templatesOf(templateKey)
      .flatMap(({ assets = [] }) => assets)
      .filter(({ base }) => wanted.includes(base?.externalAssetId))
      .map(({ base }) => ({
        assetId: String(base?.base?.id),
        inPoint: (base?.base?.displayRange?.startTime ?? 0) * frameRate,
        outPoint: (base?.base?.displayRange?.endTime ?? 0) * frameRate,
        assetType: DecodeAssetType.kDecodeAssetTypeVideo,
        path: base?.base?.path ?? "",
        clipRangeStart: base?.base?.clipRange?.startTime ?? 0,
        clipRangeEnd: base?.base?.clipRange?.endTime ?? 0,
      }));
  }

  cloneProjectModel(): BMVideoProjectModel | undefined {
    return deepCopy(this.draft);
  }

  /** -1 for an id that names no clip of the main track. */
  indexOfMainTrackAsset(assetId: string): number {
    return this.mainTrackIndexes.get(assetId) ?? -1;
  }

  getMainTrackAssetCount(): number {
    return this.draft?.trackAssets?.length ?? 0;
  }

  /** What is played when: the clips of the main track, then sounds, then texts. */
  getAssetsOutline(): AssetOutline[] {
    if (!this.draft) return [];
    const { trackAssets = [], audioAssets = [], compTextAssets = [] } = this.draft;
    const builder = new EditSceneVideoProjectBuilder(this.draft);
    const outline = (asset: Asset) => ({
      assetId: idOf(asset),
      clipRange: asset.base?.base?.clipRange,
      realRange: builder.getRealRangeOfAsset(asset.base?.base?.id ?? 0),
    });
    try {
      builder.bindTimeModelGuruVideoProject();
      const media = [...trackAssets, ...audioAssets].map((asset) => ({
        ...outline(asset),
        path: asset.base?.base?.path,
        previewURL: asset.path,
      }));
      return [...media, ...compTextAssets.map(outline)];
    } finally {
      builder.destroyTimeModelGuru();
    }
  }

  private templatesOf(key: string | undefined): BMTemplateModel[] {
    const templates = this.draft?.templateAssets ?? [];
    return templates.filter(
      ({ placeholderTrackAssetId }) => String(placeholderTrackAssetId) === key,
    );
  }
}

function index<Kind extends Asset>(byId: Map<string, Kind>, assets: Kind[]): void {
  byId.clear();
  for (const asset of assets) {
    const id = idOf(asset);
    if (!byId.has(id)) byId.set(id, asset);
  }
}

function idOf(asset: Asset): string {
  return String(asset.base?.base?.id);
}
