import type { BMVideoProjectModel, Color, CompTextAssetModel } from "#draft";
import type {
  CompTextBox,
  DecodeProjects,
  RenderResult,
  SourceSize,
} from "#editor-kernel/contract";
import type { DecodedImageUnit } from "../decode/video/decoded-image.ts";
import type { SingleDecodeTimelineWrapper } from "../engine/timelines.ts";

export interface PreviewFrame {
  /** Timeline seconds. */
  pts: number;
  subFrames: DecodedImageUnit[];
}

/** Draws a draft on a canvas of the page, with the engine on this thread or in its worker. */
export interface PreviewRenderer {
  attachCanvas(canvas: HTMLCanvasElement, attributes: WebGLContextAttributes): Promise<void>;
  detachCanvas(): Promise<void>;
  setFilePathAssetInfo(path: string, assetInfo: SourceSize): Promise<void>;
  /** False for a draft that the engine refuses, and for none. */
  setVideoProjectModel(draft: BMVideoProjectModel | undefined): Promise<boolean>;
  /** Seconds of the draft that the engine took last. */
  getVideoProjectDuration(): number;
  getDecodeProjects(): Promise<DecodeProjects>;
  getTrackVideoDecodeTimelines(): Promise<SingleDecodeTimelineWrapper[]>;
  getTrackAudioDecodeTimelines(): Promise<SingleDecodeTimelineWrapper[]>;
  /** Takes over the images of the frame. */
  render(frame: PreviewFrame): Promise<RenderResult>;
  /** Draws the last frame again. */
  renderCurrent(): Promise<RenderResult>;
  eraseCanvas(color: Color): Promise<void>;
  getCompTextBox(compText: CompTextAssetModel, pos: unknown): Promise<CompTextBox>;
  destroy(): Promise<void>;
}

export function destroyImages(units: readonly DecodedImageUnit[]): void {
  for (const { image } of units) image.destroy();
}

/** The engine finds a canvas by its id. */
export function ensureCanvasId(canvas: HTMLCanvasElement): void {
  if (!canvas.id) canvas.id = crypto.randomUUID();
}
