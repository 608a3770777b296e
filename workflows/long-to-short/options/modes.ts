import { LongToShortType } from "#app/contract";
import type { SourceText } from "#i18n";

interface ClippingMode {
  id: LongToShortType;
  name: SourceText;
  description: SourceText;
}

export const LONG_TO_SHORT_MODES: readonly ClippingMode[] = [
  {
    id: LongToShortType.STORYLINE_REFINEMENT,
    name: "Storyline Refinement",
    description: "Extract and reorganize clips; give the new short video a complete storyline.",
  },
  {
    id: LongToShortType.RAW_CLIPS_EXTRACTION,
    name: "Raw Clips Extraction",
    description: "Directly extract needed clips; keep original content/order",
  },
  {
    id: LongToShortType.NO_CLIPPING,
    name: "Don’t clip",
    description: "The video won’t be clipped by AI; it’ll keep its original length.",
  },
];

export const ASPECT_RATIO_OPTIONS = [
  { value: "original", label: "original", iconName: "lumora_common_system_proportion_original" },
  { value: "16:9", iconName: "lumora_common_system_proportion_169" },
  { value: "9:16", iconName: "lumora_common_system_proportion_916" },
] as const;
