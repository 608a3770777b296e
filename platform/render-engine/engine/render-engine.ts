import { placeText, type Size } from "#draft";
import type {
  EngineCompTextBox,
  EngineDecodedImageUnit,
  EngineDrawable,
  EngineGraphicsContext,
  EngineNativeImage,
  EngineRenderEngine,
  EngineVector,
  RenderResult,
} from "#editor-kernel/contract";
import { Compositor } from "../drawing/compositor.ts";
import { TextPictures } from "../drawing/text-pictures.ts";
import { readDraft } from "../scene/read-draft.ts";
import { buildScene } from "../scene/scene.ts";
import { createCanvas, FrameTextures } from "../webgl/frame-textures.ts";
import { Painter } from "../webgl/painter.ts";
import type { Texture } from "../webgl/textures.ts";
import { audioTimelines, DecodeProjectList, videoTimelines } from "./decode-plan.ts";
import { Deletable, itemsOf, Picture } from "./engine-objects.ts";
import type { Fonts } from "./fonts.ts";
import type { Graphics } from "./graphics.ts";
import type { Heap } from "./heap.ts";

/** What the engine objects of one module share. */
interface EngineParts {
  heap: Heap;
  graphics: Graphics;
  fonts: Fonts;
}

type WebGlCompositor = Compositor<EngineNativeImage, Texture>;

/** Holds the last good draft and draws its frames. */
export class RenderEngine extends Deletable implements EngineRenderEngine {
  private scene = buildScene({});
  private drawable: EngineDrawable | null = null;
  private compositor: WebGlCompositor | undefined;
  /** What the compositor draws with. */
  private context: EngineGraphicsContext | undefined;
  private readonly texts: TextPictures;

  constructor(private readonly parts: EngineParts) {
    super();
    this.texts = new TextPictures(parts.fonts, createCanvas);
  }

  _SetVideoProjectModelData(address: number, byteCount: number): boolean {
    this.checkAlive();
    const draft = readDraft(this.parts.heap.read(address, byteCount));
    if (draft) this.scene = buildScene(draft);
    return draft !== undefined;
  }

  _GetVideoProjectModelDuration(): number {
    this.checkAlive();
    return this.scene.times.duration;
  }

  _GetDecodeProjects(): DecodeProjectList {
    this.checkAlive();
    return new DecodeProjectList(this.scene);
  }

  _GetTrackVideoDecodeTimelines() {
    this.checkAlive();
    return videoTimelines(this.scene);
  }

  _GetTrackAudioDecodeTimelines() {
    this.checkAlive();
    return audioTimelines(this.scene);
  }

  _SetTargetDrawable(drawable: EngineDrawable | null): void {
    this.checkAlive();
    this.drawable = drawable;
  }

  _UpdateTargetDrawableSize(width: number, height: number): void {
    this.checkAlive();
    this.drawable?._UpdateSize(width, height);
  }

  /** Every decoded picture comes with its size, so there is nothing to remember. */
  _SetFilePathAssetInfo(): void {
    this.checkAlive();
  }

  _Render(seconds: number, units: EngineVector<EngineDecodedImageUnit>): RenderResult {
    this.checkAlive();
    const pictures = new Map<string, EngineNativeImage>();
    for (const { referenceId, image } of itemsOf(units)) {
      if (image instanceof Picture) pictures.set(referenceId, image.source);
    }
    return this.drawWith((compositor, frame) => {
      compositor.draw(this.scene, seconds, pictures, frame);
    });
  }

  _EraseCanvas(red: number, green: number, blue: number, alpha: number): boolean {
    this.checkAlive();
    return this.drawWith((compositor, frame) => {
      compositor.erase({ red, green, blue, alpha }, frame);
    }).isRendered;
  }

  _GetCompTextBox(assetId: number): EngineCompTextBox {
    this.checkAlive();
    const text = this.scene.texts.find(({ id }) => id === String(assetId));
    if (!text) throw new Error(`The draft has no text with the id ${assetId}`);
    if (!this.drawable) throw new Error("A text is measured in the frame, and there is none");
    const frame = { width: this.drawable._Width(), height: this.drawable._Height() };
    const { layout } = this.texts.measure(text, frame);
    const { centerX, centerY, width, height, rotate } = placeText(layout, frame, text.transform);
    const percent = (x: number, y: number) => ({
      x: (x / frame.width) * 100,
      y: (y / frame.height) * 100,
    });
    return {
      compTextId: assetId,
      outerBound: {
        size: percent(width, height),
        center: percent(centerX, centerY),
        scale: { x: text.transform.scaleX ?? 100, y: text.transform.scaleY ?? 100 },
        rotate,
      },
    };
  }

  override delete(): void {
    super.delete();
    this.compositor?.destroy();
    this.compositor = undefined;
  }

  private drawWith(draw: (compositor: WebGlCompositor, frame: Size) => void): RenderResult {
    const { graphics } = this.parts;
    const context = graphics.currentContext;
    if (!this.drawable || !context) return { isRendered: false, glErrorCode: 0 };
    const gl = context.GLctx;
    if (!this.compositor || this.context !== context) {
      this.compositor?.destroy();
      // What was lost with its context can't be deleted any more, which is no fault of this frame.
      gl.getError();
      const textures = new FrameTextures(gl, graphics);
      this.compositor = new Compositor(new Painter(gl), textures, this.texts);
      this.context = context;
    }
    const frame = { width: this.drawable._Width(), height: this.drawable._Height() };
    // A canvas that the page has laid out without a size shows nothing.
    if (frame.width > 0 && frame.height > 0) draw(this.compositor, frame);
    return { isRendered: true, glErrorCode: gl.getError() };
  }
}
