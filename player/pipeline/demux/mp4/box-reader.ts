import { readBox, readBoxes } from "./boxes.ts";
import { readBitrates, readEsDescriptor, readPixelAspect } from "./codec-boxes.ts";
import { readMovieFragment, readSegmentIndex } from "./fragment-boxes.ts";
import { readFileType, readMovie } from "./movie-boxes.ts";

/**
 * The boxes of an MP4 as records. A field that lies behind the end of its box is a range error,
 * and boxes that playback has no use for are skipped.
 */
export const Mp4BoxReader = {
  readBoxes,
  readBox,
  ftyp: readFileType,
  moov: readMovie,
  moof: readMovieFragment,
  sidx: readSegmentIndex,
  esds: readEsDescriptor,
  btrt: readBitrates,
  pasp: readPixelAspect,
};
