import type {
  EngineDecodedImageUnit,
  EngineModule,
  EngineNativeImage,
  EngineVector,
  FontInfo,
} from "#editor-kernel/contract";
import { DecodedImage, Drawable, itemsOf, Picture, Vector } from "./engine-objects.ts";
import { FileSystem } from "./file-system.ts";
import { Fonts, loadDefaultFace } from "./fonts.ts";
import { Graphics } from "./graphics.ts";
import { Heap } from "./heap.ts";
import { RenderEngine } from "./render-engine.ts";
import { TimeModel } from "./time-model.ts";

/** A new engine with memory, files and fonts of its own. */
export function createModule(): EngineModule {
  const heap = new Heap();
  const files = new FileSystem();
  const graphics = new Graphics();
  const fonts = new Fonts(files);
  return {
    initialize: loadDefaultFace,

    get HEAPU8() {
      return heap.bytes;
    },
    _malloc: (byteCount) => heap.allocate(byteCount),
    _free: (address) => heap.free(address),

    FS: files,
    GL: graphics,

    _AddFont: (font) => fonts.add(font),
    _SetFonts: (list) => fonts.replace([...itemsOf(list)]),
    returnFontInfoVector: () => new Vector<FontInfo>(),
    returnDecodedImageUnitPtrVector: (): EngineVector<EngineDecodedImageUnit> => new Vector(),

    _RenderEngine: class extends RenderEngine {
      constructor() {
        super({ heap, graphics, fonts });
      }
    },
    _VideoProjectTimeModelGuru: class extends TimeModel {
      constructor() {
        super(heap);
      }
    },
    _DecodedImageUnit: DecodedImage,
    _GPUDrawable: {
      _FromCanvasID: (_selector, width, height) => new Drawable(width, height),
    },
    _WebglImage: { _FromNativeImage: (image: EngineNativeImage) => new Picture(image) },
  };
}
