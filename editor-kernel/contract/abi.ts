/**
 * What the render engine offers and what the kernel relies on. The engine implements these types, the
 * kernel calls them; neither imports the other.
 *
 * The engine gets the draft only as the bytes of an encoded `BMVideoProjectModel`, copied into its own
 * memory, and copies what it needs during the call. Every call may throw; the kernel guards them.
 */

import type { OuterBound, SecondsRange, SourceSize } from "./measures.ts";
import type { DecodedImageUnit, DecodeMaterial, DecodeTimespan, DecodeVideoAsset } from "./plan.ts";
import type { FontInfo, RenderResult } from "./protocol.ts";

/**
 * Starts the engine. It asks `locateFile` for "blockmere.wasm": a location in the application's own
 * package starts the built-in engine; a web address is downloaded and must match its digest. Rejects
 * on a failed download, a wrong digest or none.
 */
export type EngineLoader = (options: EngineLoaderOptions) => Promise<EngineModule>;

/** Where an application gets its engine from. */
export interface EngineSource {
  load: EngineLoader;
  /** Locations of the engine's files by name, instead of the maker's hosts. */
  locations?: Readonly<Record<string, string>>;
  /** SHA-256 digests of engine files at web addresses, in hexadecimal and by name. */
  digests?: Readonly<Record<string, string>>;
}

export interface EngineLoaderOptions {
  /** Location of a file by its name. */
  locateFile(name: string): string;
  /** Text output of one or more lines, each perhaps tagged "[D]", "[I]", "[W]" or "[E]". */
  print(text: string): void;
  printErr(text: string): void;
  /** SHA-256 digests of downloaded files in hexadecimal, by file name. */
  digests?: Readonly<Record<string, string>>;
}

export interface EngineModule {
  /** Called once, after the kernel has bound its classes to the module. */
  initialize(): void | Promise<void>;

  /** The engine's memory. Growing replaces this array: read it afresh after each `_malloc`. */
  HEAPU8: Uint8Array;
  /** Address of a new block, always above 0; 0 when there is no room. */
  _malloc(byteCount: number): number;
  _free(address: number): void;

  FS: EngineFileSystem;
  GL: EngineGraphics;

  /** Registers a stored font file as a face; settles when texts can use it, rejects for a file that is no font. */
  _AddFont(font: FontInfo): Promise<void>;
  /** Replaces the registered fonts by these. */
  _SetFonts(fonts: EngineVector<FontInfo>): Promise<void>;
  returnFontInfoVector(): EngineVector<FontInfo>;
  returnDecodedImageUnitPtrVector(): EngineVector<EngineDecodedImageUnit>;

  _RenderEngine: new () => EngineRenderEngine;
  _VideoProjectTimeModelGuru: new () => EngineTimeModel;
  _DecodedImageUnit: new () => EngineDecodedImageUnit;
  _GPUDrawable: {
    /** A drawable on the canvas with this selector ("#" and its id), in device pixels. */
    _FromCanvasID(selector: string, width: number, height: number): EngineDrawable;
  };
  _WebglImage: { _FromNativeImage(image: EngineNativeImage): EngineImage };

  /** Left here by the kernel for the engine's use. */
  canvas?: OffscreenCanvas;
  /** Left here by the kernel: shows RGBA pixels on the page, for looking into the engine. */
  traceImage?: (size: SourceSize, pixels: Uint8ClampedArray) => void;
}

/** Engine objects are freed by whoever made them or asked for them; using one afterwards throws. */
export interface EngineObject {
  delete(): void;
}

/** A list in the engine. `get` outside of 0 to `size` - 1 gives undefined. */
export interface EngineVector<Item> extends EngineObject {
  size(): number;
  get(index: number): Item | undefined;
  push_back(item: Item): void;
}

/** A map in the engine; `keys` lists its keys in order. */
export interface EngineMap<Value> extends EngineObject {
  size(): number;
  keys(): EngineVector<string>;
  get(key: string): Value | undefined;
}

/** A folder tree in memory. Relative paths start at `cwd`. Failures throw an `EngineFileError`. */
export interface EngineFileSystem {
  cwd(): string;
  chdir(folder: string): void;
  /** Fails with number 20 when the folder exists already, with 44 when its parent is missing. */
  mkdir(folder: string): void;
  /** "w+" makes the file or empties it. */
  open(path: string, flags: "r" | "w+"): EngineFileHandle;
  /** Writes `length` bytes of `bytes` from `offset` on, at `position` or else where the last write ended. */
  write(
    file: EngineFileHandle,
    bytes: Uint8Array,
    offset: number,
    length: number,
    position?: number,
  ): number;
  close(file: EngineFileHandle): void;
  readFile(path: string): Uint8Array<ArrayBuffer>;
  readFile(path: string, options: { encoding: "utf8" }): string;
  writeFile(path: string, content: Uint8Array | string): void;
}

export interface EngineFileHandle {
  readonly fd: number;
}

export interface EngineFileError extends Error {
  /** 20: exists already. 44: no such file or folder. */
  readonly errno: number;
}

export interface EngineGraphics {
  /** Makes a WebGL2 context on the canvas; its id, or 0 when that fails. */
  createContext(
    canvas: HTMLCanvasElement | OffscreenCanvas,
    attributes?: WebGLContextAttributes,
  ): number;
  /** Later calls of the engine draw with this context; 0 for none. False for an unknown id. */
  makeContextCurrent(id: number): boolean;
  /** Forgets a context, so that it can go with its canvas. */
  deleteContext(id: number): void;
  readonly currentContext: EngineGraphicsContext | null;
}

export interface EngineGraphicsContext {
  readonly handle: number;
  readonly GLctx: WebGL2RenderingContext;
}

/** Draws a draft. It uses the current context of `GL`, and frees its textures on `delete`. */
export interface EngineRenderEngine extends EngineObject {
  /** False for bytes that are no draft and for a draft with an invalid time range; the old draft then stays. */
  _SetVideoProjectModelData(address: number, byteCount: number): boolean;
  /** Seconds from 0 to the last played end on the main track. */
  _GetVideoProjectModelDuration(): number;
  _GetDecodeProjects(): EngineDecodeProjects;
  _GetTrackVideoDecodeTimelines(): EngineVector<EngineDecodeTimeline>;
  _GetTrackAudioDecodeTimelines(): EngineVector<EngineDecodeTimeline>;
  /** null takes the drawable away. The engine doesn't own the drawable. */
  _SetTargetDrawable(drawable: EngineDrawable | null): void;
  /** New size in device pixels; the next frame is drawn in it. */
  _UpdateTargetDrawableSize(width: number, height: number): void;
  _SetFilePathAssetInfo(path: string, info: SourceSize): void;
  /**
   * Draws the frame of a time, bottom row first, from the pictures given. {false, 0} without a
   * drawable. The units and their images stay the caller's and are free to go after the call.
   */
  _Render(seconds: number, units: EngineVector<EngineDecodedImageUnit>): RenderResult;
  /** Fills the drawable with a colour, components 0 to 1; alpha 0 leaves it see-through. */
  _EraseCanvas(red: number, green: number, blue: number, alpha: number): boolean;
  _GetCompTextBox(assetId: number, hadAdjustMaxWidth: boolean, pos: unknown): EngineCompTextBox;
}

/** Converts between the display ranges of a draft and its played ("real") time. */
export interface EngineTimeModel extends EngineObject {
  _SetVideoProjectModelData(address: number, byteCount: number): boolean;
  /** Id of the main-track asset played at a time, 0 for none. */
  _GetBindIdFromMainTrackByRealTime(seconds: number): number;
  _GetDisplayRangeOfAssetByRealTimeRange(assetId: number, range: SecondsRange): SecondsRange;
  _GetProjectDuration(): number;
  /** {-1, 0} for an id that names no asset. */
  _GetRealRangeOfAsset(assetId: number): SecondsRange;
}

/** What must be decoded when, as the engine holds it; `plan.ts` has the plain records. */
export interface EngineDecodeProjects extends EngineObject {
  main: EngineDecodeProject;
  /** By the id of the main-track clip that a template stands in for, as text. */
  templates: EngineMap<EngineDecodeProject>;
}

export interface EngineDecodeProject {
  frameRate: number;
  videoAssets: EngineVector<DecodeVideoAsset>;
  videoMaterials: EngineVector<DecodeMaterial>;
  audioMaterials: EngineVector<DecodeMaterial>;
}

export interface EngineDecodeTimeline {
  assetsDecodeTimespan: EngineVector<DecodeTimespan>;
}

/** A decoded picture on its way into `_Render`: made empty, then filled. */
export interface EngineDecodedImageUnit extends EngineObject, DecodedImageUnit {
  image: EngineImage | undefined;
}

export interface EngineDrawable extends EngineObject {
  _Width(): number;
  _Height(): number;
  _UpdateSize(width: number, height: number): void;
}

export interface EngineImage extends EngineObject {
  _Width(): number;
  _Height(): number;
}

/** A picture of the page, which the engine asks to put itself into the bound texture. */
export interface EngineNativeImage {
  readonly width: number;
  readonly height: number;
  /** True for video elements and image bitmaps, whose picture may change from frame to frame. */
  readonly isVideoElement: boolean;
  /** The picture itself. Unless `isVideoElement`, the same object is uploaded only once while it is shown. */
  readonly source: CanvasImageSource;
  /** The same picture from a decoder on the processor. It reaches the graphics card much sooner. */
  readonly planes?: PicturePlanes | undefined;
  /** Uploads the picture to the bound 2D texture of the current context, colours premultiplied. */
  upload(graphics: EngineGraphics): void;
}

/** A film's picture as brightness and two differences of colour, blue and red, of half the size. */
export interface PicturePlanes extends SourceSize {
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** Where the brightness, the blue and the red plane lie in the bytes. */
  readonly layout: readonly [PlaneLayout, PlaneLayout, PlaneLayout];
  readonly standard: "bt601" | "bt709";
  /** Brightness uses all values from 0 to 255, else those from 16 to 235. */
  readonly isFullRange: boolean;
}

export interface EngineCompTextBox {
  compTextId: number;
  outerBound: OuterBound;
}
