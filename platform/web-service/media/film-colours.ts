/** What ffprobe tells of the colours of a film or a picture. It leaves out what the file doesn't tell. */
export interface ToldColours {
  codec_name?: string;
  /** "pc" for films that use all values of a byte. */
  color_range?: string;
  /** The matrix that keeps colours apart from brightness; "gbr" for none. */
  color_space?: string;
  color_primaries?: string;
  color_transfer?: string;
}

/** How the colours of a film or a picture are coded, in ffmpeg's words. */
export interface FilmColours {
  /** Their matrix; "auto" where the file tells it. */
  colours: string;
  /** The red, green and blue that it mixes, where browsers tell them from a usual screen's. */
  primaries?: string;
  /** Whether it is brighter than usual screens, as many phones record films. */
  isHighRange: boolean;
}

/** Films of fewer lines that don't tell have the colours of standard television. */
const HIGH_DEFINITION = 720;
/** Of standard television; to the eye they are one. */
const STANDARD_MATRICES = /^(smpte170m|bt470bg|fcc)$/;
const UNUSUAL_PRIMARIES = /^(bt470bg|bt2020|smpte431|smpte432)$/;
const HIGH_RANGE_TRANSFERS = /^(smpte2084|arib-std-b67)$/;
/** Films with this one look like all others, but browsers darken them. */
const DARKENED_TRANSFER = "bt470bg";

/** @param lines the height of the film with square pixels, before it is turned */
export function readColours(told: ToldColours, lines: number): FilmColours {
  const { color_space: matrix, color_transfer: transfer = "" } = told;
  const { color_primaries: primaries = matrix === "bt2020nc" ? "bt2020" : "" } = told;
  return {
    colours: matrix ? "auto" : untoldMatrix(told, lines),
    primaries: UNUSUAL_PRIMARIES.test(primaries) ? primaries : undefined,
    isHighRange: HIGH_RANGE_TRANSFERS.test(transfer),
  };
}

/** What browsers take for the matrix of a film that doesn't tell it. */
function untoldMatrix(told: ToldColours, lines: number): "bt601" | "bt709" {
  const isStandard = /^(vp9|av1)$/.test(told.codec_name ?? "") || isPlainWholeRange(told);
  return isStandard || lines < HIGH_DEFINITION ? "bt601" : "bt709";
}

/** Browsers read an H.264 film that tells nothing but its range as they read a JPEG file. */
function isPlainWholeRange(told: ToldColours): boolean {
  return told.codec_name === "h264" && told.color_range === "pc" && countTold(told) === 0;
}

/** Whether browsers show a film in other colours than it has. */
export function isMisread(told: ToldColours, lines: number): boolean {
  const { codec_name: codec, color_space: matrix } = told;
  if (told.color_transfer === DARKENED_TRANSFER) return true;
  if (codec === "h264" && matrix === "gbr") return true;
  // Of VP9 the matrix is enough. Else browsers heed nothing of a description that has gaps.
  const isHeeded = countTold(told) === 3 || (codec === "vp9" && matrix !== undefined);
  if (isHeeded || isPlainWholeRange(told)) return false;
  const assumed = untoldMatrix({ codec_name: codec }, lines);
  const own = STANDARD_MATRICES.test(matrix ?? "") ? "bt601" : (matrix ?? assumed);
  const isUnusual = UNUSUAL_PRIMARIES.test(told.color_primaries ?? "");
  return own !== assumed || isUnusual || told.color_range === "pc";
}

function countTold({ color_space, color_primaries, color_transfer }: ToldColours): number {
  return [color_space, color_primaries, color_transfer].filter((part) => part !== undefined).length;
}
