import { setImmediate as breathe } from "node:timers/promises";
import { BMVideoProjectModel, cutDraft, type Size } from "#draft";

interface DraftMeasures {
  /** The sides of the film, where the draft names them. */
  ratio?: Size;
  /** The length of the film, but for its transitions. */
  seconds: number;
}

/** Reads a long draft part after part: requests want to be answered in between. */
export async function measureDraft(draft: Uint8Array): Promise<DraftMeasures> {
  const measures: DraftMeasures = { seconds: 0 };
  for (const piece of cutDraft(draft)) {
    const { aspectRatio, trackAssets = [] } = BMVideoProjectModel.decode(piece);
    const { num = 0, den = 0 } = aspectRatio ?? {};
    if (num > 0 && den > 0) measures.ratio = { width: num, height: den };
    for (const { base } of trackAssets) {
      const { startTime = 0, endTime = 0 } = base?.base?.displayRange ?? {};
      measures.seconds += (endTime - startTime) / (base?.speed || 1);
    }
    await breathe();
  }
  return measures;
}
