/*
 * Converts pictures to RGB in memory and shows them through one or two hidden canvases. A picture
 * goes from the helper, which keeps the latest one, through the converter into an ImageData, then
 * by place() onto an upright canvas and by fit() onto the output. The first picture also starts
 * the converter's colour map; those that arrive meanwhile are just kept, and the latest is drawn
 * when the map is there. The upright canvas stays filled between pictures, so a new fitting mode
 * needs no new conversion.
 */
import type { Logger } from "#logging";
import {
  CanvasContextType,
  type ColorInfo,
  ColorTransferCharacteristic,
  displaySizeBySar,
  isSideways,
  UserAgentInfo,
} from "#player/base";
import type { YuvFormat, YuvFrame } from "#player/pipeline";
import { type Context2d, create2dContext, createCanvas } from "../../canvas/canvas-utils.ts";
import { PictMode } from "../../canvas/pict-mode.ts";
import type { DecConfig, DrawData, FrameSink } from "../../contracts.ts";
import { VeskPlayerYUV2RGB } from "../../yuv2rgb/index.ts";
import { Yuv2RgbHelper } from "./yuv2rgb-helper.ts";

const TAG = "canvas2d-frame";

/** Draws pictures by the processor, where there is no graphics processor to do it. */
export class Canvas2dFrame implements FrameSink {
  readonly type = CanvasContextType.canvas2d;
  readonly yuv2rgbLib: VeskPlayerYUV2RGB;
  /**
   * Decides whether destroy() may end the converter, which can be shared with other sinks.
   */
  private readonly ownsConverter: boolean;
  private readonly helper: Yuv2RgbHelper;
  /** The picture the right way up, with square pixels. */
  private upright: Context2d | undefined;
  /** The picture as it was coded, where that is another one. */
  private coded: Context2d | undefined;
  /**
   * The converter writes into this buffer again and again. It has the coded size and is replaced
   * when the shape, the rotation or the colour space is set anew.
   */
  private image: ImageData | undefined;
  private hasPicture = false;
  private pictMode = PictMode.contain;

  /** A converter that is passed in stays its owner's. */
  constructor(
    private readonly logger: Logger,
    private readonly output: Context2d,
    config?: Pick<DecConfig, "preferCanvasColorSpace">,
    converter?: VeskPlayerYUV2RGB,
  ) {
    this.helper = new Yuv2RgbHelper(logger, config);
    this.ownsConverter = !converter;
    this.yuv2rgbLib = converter ?? new VeskPlayerYUV2RGB({ logger });
    this.upright = this.createContext();
  }

  get ready(): boolean {
    const { readyState } = this.yuv2rgbLib;
    // One that lacks colours still draws with those that it has.
    return readyState === "complete" || readyState === "error";
  }

  get drawData(): DrawData {
    return this.helper.drawData;
  }

  get preferCanvasColorSpace(): PredefinedColorSpace | undefined {
    return this.helper.preferCanvasColorSpace;
  }

  /** The last picture, the right way up and with square pixels; nothing before it was drawn. */
  get imageData(): ImageData | undefined {
    const { upright, hasPicture } = this;
    if (!upright || !hasPicture) return undefined;
    return upright.getImageData(0, 0, upright.canvas.width, upright.canvas.height);
  }

  drawFrame(picture: YuvFrame, colorInfo?: ColorInfo, rotation = 0): Promise<boolean> | undefined {
    // A copy, so that the comparison below still sees the old rotation and picture should the
    // helper change its object in place.
    const before = { ...this.drawData };
    const matrix = this.helper.update(picture, colorInfo, rotation);
    if (rotation !== before.rotation || !hasSameShape(picture.format, before.buffer?.format))
      this.createImage(picture.format, rotation);
    // Just the first picture gets here, and the map is built for its matrix, transfer and bit
    // depth. Later pictures hand the converter no matrix, so they are drawn with that same map.
    if (this.yuv2rgbLib.readyState === "notSet") {
      const transfer =
        this.helper.colorInfo?.transferCharacteristics ??
        ColorTransferCharacteristic.AVCOL_TRC_UNSPECIFIED;
      return this.prepare(() => this.yuv2rgbLib.initMap(matrix, transfer, picture.y.bits));
    }
    if (this.ready) this.draw();
    return undefined;
  }

  setPictMode(mode: PictMode): void {
    if (mode === this.pictMode) return;
    this.pictMode = mode;
    if (this.hasPicture) this.fit();
  }

  updatePreferCanvasColorSpace(colorSpace?: PredefinedColorSpace): boolean {
    const isChanged = this.helper.updatePreferCanvasColorSpace(colorSpace);
    const { buffer, rotation } = this.drawData;
    // An ImageData can't change its colour space, so a new one is made. Resizing also empties the
    // upright canvas until the next picture is drawn.
    if (buffer) this.createImage(buffer.format, rotation);
    return isChanged;
  }

  clear(): void {
    const { canvas } = this.output;
    this.output.clearRect(0, 0, canvas.width, canvas.height);
  }

  destroy(): void {
    if (this.ownsConverter) this.yuv2rgbLib.destroy();
    this.helper.destroy();
    this.upright = undefined;
    this.coded = undefined;
    this.image = undefined;
    this.hasPicture = false;
  }

  /** Draws the latest picture once the colours are there. */
  private async prepare(initMap: () => Promise<boolean>): Promise<boolean> {
    try {
      const isComplete = await initMap();
      // Draws whatever picture is the latest by now, not the one that started the map. After
      // destroy() there is no image left, and draw() returns at once.
      if (isComplete) this.draw();
      return isComplete;
    } catch (failure) {
      this.logger.e(TAG, "the converter can't start", failure);
      return false;
    }
  }

  private createContext(): Context2d | undefined {
    const { preferCanvasColorSpace: colorSpace } = this.helper;
    return create2dContext(createCanvas(), colorSpace && { colorSpace });
  }

  private createImage({ width, height, sar }: YuvFormat, rotation: number): void {
    const { preferCanvasColorSpace: colorSpace } = this.helper;
    const settings = colorSpace && !UserAgentInfo.firefox ? { colorSpace } : undefined;
    this.image = new ImageData(width, height, settings);
    // Makes all pixels opaque from the start, as a new ImageData is transparent.
    this.image.data.fill(255);
    const { upright } = this;
    if (!upright) return;
    const isTurned = isSideways(rotation) || rotation === 180;
    const isStretched = sar !== undefined && sar.width !== sar.height;
    // An unturned picture with square pixels goes straight onto the upright canvas. Dropping the
    // coded canvas is what tells place() to take that short way.
    if (!isTurned && !isStretched) {
      this.coded = undefined;
      setSize(upright, width, height);
      return;
    }
    // putImageData() ignores transforms and can't scale, so a turned or stretched picture needs a
    // canvas in between that drawImage() can read from.
    this.coded ??= this.createContext();
    if (this.coded) setSize(this.coded, width, height);
    const size = displaySizeBySar(width, height, sar);
    if (isSideways(rotation)) setSize(upright, size.height, size.width);
    else setSize(upright, size.width, size.height);
  }

  private draw(): void {
    const { image, yuv2rgbLib, drawData } = this;
    if (!image || !drawData.buffer) return;
    const { format, y, u, v } = drawData.buffer;
    const planes: [Uint8Array, Uint8Array, Uint8Array] = [y.bytes, u.bytes, v.bytes];
    const { width, height, chroma } = format;
    yuv2rgbLib.yuv2rgb(planes, image.data, width, height, chroma, y.bits);
    this.place(image, drawData.rotation);
    this.fit();
  }

  private place(image: ImageData, rotation: number): void {
    const { coded, upright } = this;
    if (!upright) return;
    this.hasPicture = true;
    if (!coded) {
      upright.putImageData(image, 0, 0);
      return;
    }
    coded.putImageData(image, 0, 0);
    const { width, height } = upright.canvas;
    upright.clearRect(0, 0, width, height);
    // Turning moves the picture off the canvas, and the offsets bring it back. At 90 degrees a 320
    // by 180 picture has an upright canvas of 180 by 320 and is drawn at (0, -180), 320 wide and
    // 180 high. A point (x, y) lands on (-y, x), so the picture's upper left corner comes to (180,
    // 0), the upper right of the canvas.
    upright.rotate((rotation * Math.PI) / 180);
    if (rotation === 90) upright.drawImage(coded.canvas, 0, -width, height, width);
    else if (rotation === 270) upright.drawImage(coded.canvas, -height, 0, height, width);
    else if (rotation === 180) upright.drawImage(coded.canvas, -width, -height, width, height);
    else upright.drawImage(coded.canvas, 0, 0, width, height);
    // Without this the next picture's rotation would be added to this one.
    upright.resetTransform();
  }

  /** Shows the picture on the output canvas. */
  private fit(): void {
    const { upright, output, pictMode } = this;
    if (!upright) return;
    let { width: sw, height: sh } = upright.canvas;
    let { width: dw, height: dh } = output.canvas;
    const [fullSw, fullSh, fullDw, fullDh] = [sw, sh, dw, dh];
    const isWide = sw / sh > dw / dh;
    // Contain shrinks the target, cover crops the source, and any other mode stretches the whole
    // picture. For 320 by 180 on 900 by 180, contain narrows the target to 180 * 320 / 180 = 320,
    // starting at x = 290. Cover takes 320 * 180 / 900 = 64 rows of the source, starting at row
    // 58.
    if (pictMode === PictMode.contain) {
      if (isWide) dh = (dw * sh) / sw;
      else dw = (dh * sw) / sh;
    } else if (pictMode === PictMode.cover) {
      if (isWide) sw = (sh * dw) / dh;
      else sh = (sw * dh) / dw;
    }
    this.clear();
    output.drawImage(
      ...([upright.canvas, (fullSw - sw) / 2, (fullSh - sh) / 2, sw, sh] as const),
      ...([(fullDw - dw) / 2, (fullDh - dh) / 2, dw, dh] as const),
    );
  }
}

/**
 * Without an earlier picture the widths differ, so the first one counts as a new shape. Two
 * formats that both lack a pixel ratio count as equal.
 */
function hasSameShape(a: YuvFormat, b: YuvFormat | undefined): boolean {
  return (
    a.width === b?.width &&
    a.height === b.height &&
    a.sar?.width === b.sar?.width &&
    a.sar?.height === b.sar?.height
  );
}

/**
 * Setting a canvas's size also empties it and resets its context, even if the size stays the same.
 */
function setSize({ canvas }: Context2d, width: number, height: number): void {
  canvas.width = width;
  canvas.height = height;
}
