/*
 * Picks the numbers that turn YUV samples into RGB and keeps them with the picture being drawn.
 * `update` settles which colour description counts, has `chooseMatrix` choose from the constant
 * tables when needed, and writes the result into the one `drawData` object.
 */
import type { Logger } from "#logging";
import { type ColorInfo, ColorRange, ColorSpace, PixelFormat, sameColorInfo } from "#player/base";
import type { YuvFrame } from "#player/pipeline";
import type { ColorMatrix, DecConfig, DrawData } from "../../contracts.ts";

const TAG = "yuv2rgb-helper";

/** The neutral sample of chroma, and the black one of limited luma, of 8 bits and of 10. */
const CHROMA = -0.501960814;
/**
 * Samples count from 0 to 1, so this is -16/255 and CHROMA is -128/255; the 10-bit pair is
 * -64/1023 and -512/1023.
 */
const LUMA = -0.0627451017;
const CHROMA_10BIT = -0.500488759;
const LUMA_10BIT = -0.062561095;

/**
 * Three offsets for Y, U and V come first, then three factors each for red, green and blue. Here
 * all three take luma alone, which gives grey.
 */
const mono: ColorMatrix = [0, CHROMA, CHROMA, 1, 0, 0, 1, 0, 0, 1, 0, 0];

/**
 * A full matrix has to start with 0: `initMap` in the yuv2rgb folder tells the range by that
 * element.
 */
interface MatrixPair {
  limited: ColorMatrix;
  full: ColorMatrix;
}

/**
 * Limited white, 235, gives (235 - 16) / 255 * 1.1644, which is about 1.
 */
const bt601: MatrixPair = {
  limited: [LUMA, CHROMA, CHROMA, 1.1644, 0, 1.596, 1.1644, -0.3918, -0.813, 1.1644, 2.0172, 0],
  full: [0, CHROMA, CHROMA, 1, 0, 1.4075, 1, -0.3455, -0.7169, 1, 1.779, 0],
};
const bt470bg: MatrixPair = {
  limited: [
    LUMA,
    CHROMA,
    CHROMA,
    1.164,
    -0.013561232,
    1.365248481,
    1.164,
    -0.345441461,
    -0.756825597,
    1.164,
    2.059156233,
    0.010008336,
  ],
  full: [
    0,
    CHROMA,
    CHROMA,
    1,
    -0.011864761,
    1.197778023,
    1,
    -0.302259224,
    -0.661798023,
    1,
    1.801888929,
    0.008744828,
  ],
};
const bt709: MatrixPair = {
  limited: [LUMA, CHROMA, CHROMA, 1.1644, 0, 1.7927, 1.1644, -0.2132, -0.5329, 1.1644, 2.1124, 0],
  full: [0, CHROMA, CHROMA, 1, 0, 1.581, 1, -0.1881, -0.47, 1, 1.8629, 0],
};
const bt2020: MatrixPair = {
  limited: [
    LUMA_10BIT,
    CHROMA_10BIT,
    CHROMA_10BIT,
    1.1678,
    0,
    1.6836,
    1.1678,
    -0.1879,
    -0.6523,
    1.1678,
    2.1481,
    0,
  ],
  full: [0, CHROMA_10BIT, CHROMA_10BIT, 1, 0, 1.476, 1, -0.1647, -0.5719, 1, 1.8832, 0],
};

const byMatrixCoefficients = new Map<number, MatrixPair>([
  [ColorSpace.AVCOL_SPC_BT470BG, bt470bg],
  [ColorSpace.AVCOL_SPC_SMPTE170M, bt601],
  [ColorSpace.AVCOL_SPC_BT709, bt709],
  [ColorSpace.AVCOL_SPC_BT2020_NCL, bt2020],
]);

/** The tallest picture that is taken for one of standard definition. */
const MAX_SD_HEIGHT = 576;

/**
 * Pictures without chroma come first, whatever their description says. A known description decides
 * next, and any range but JPEG counts as limited. The rest is a guess by depth, then height: 10
 * bits get BT.2020, 8 bits get BT.601 at 576 rows and BT.709 at 577.
 */
function chooseMatrix({ format, y }: YuvFrame, colorInfo: ColorInfo | undefined): ColorMatrix {
  if (format.chroma === PixelFormat.AV_PIX_FMT_MONO) return mono;
  const pair = colorInfo && byMatrixCoefficients.get(colorInfo.matrixCoefficients);
  if (pair) return colorInfo.colorRange === ColorRange.AVCOL_RANGE_JPEG ? pair.full : pair.limited;
  if (y.bits > 8) return bt2020.limited;
  return format.height <= MAX_SD_HEIGHT ? bt601.limited : bt709.limited;
}

/** Knows the colours of the picture that is drawn, and keeps it for drawing it again. */
export class Yuv2RgbHelper {
  readonly drawData: DrawData = { rotation: 0 };
  preferCanvasColorSpace: PredefinedColorSpace | undefined;

  constructor(
    private readonly logger: Logger,
    config?: Pick<DecConfig, "preferCanvasColorSpace">,
  ) {
    this.preferCanvasColorSpace = config?.preferCanvasColorSpace;
  }

  get colorInfo(): ColorInfo | undefined {
    return this.drawData.colorInfo;
  }

  /** What the picture says about its colours counts for more than `colorInfo`. */
  update(picture: YuvFrame, colorInfo?: ColorInfo, rotation = 0): ColorMatrix {
    const { drawData, logger } = this;
    const colours = picture.format.colorInfo ?? colorInfo;
    let { matrix } = drawData;
    // The matrix stays as long as the description does.
    if (!matrix || !sameColorInfo(colours, drawData.colorInfo)) {
      matrix = chooseMatrix(picture, colours);
      logger.i(TAG, "matrix: ", matrix, colours);
    }
    // The same object is filled each time, so its holders see the change. This comes last because
    // the comparison above needs the previous description.
    Object.assign(drawData, { buffer: picture, colorInfo: colours, rotation, matrix });
    return matrix;
  }

  updatePreferCanvasColorSpace(colorSpace?: PredefinedColorSpace): boolean {
    // Unset counts as sRGB: from undefined to "srgb" is no change, to "display-p3" is one.
    const isChanged = (colorSpace ?? "srgb") !== (this.preferCanvasColorSpace ?? "srgb");
    this.preferCanvasColorSpace = colorSpace;
    return isChanged;
  }

  destroy(): void {
    this.drawData.buffer = undefined;
    this.drawData.colorInfo = undefined;
  }
}
