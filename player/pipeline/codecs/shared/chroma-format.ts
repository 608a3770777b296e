/**
 * Luma samples for each chroma sample, across and down: the unit of cropping. By chroma_format_idc,
 * which H.264, H.265 and H.266 share.
 */
export function chromaUnit(chromaFormatIdc: number): { x: number; y: number } {
  return {
    x: chromaFormatIdc === 1 || chromaFormatIdc === 2 ? 2 : 1,
    y: chromaFormatIdc === 1 ? 2 : 1,
  };
}
