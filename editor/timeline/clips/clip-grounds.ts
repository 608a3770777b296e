import type { RowKind } from "../tracks/rows.ts";

/** The colour by which the clips of each kind are known. */
export const clipGrounds: Record<RowKind, string> = {
  main: "bg-neutral-3",
  video: "bg-theme-orange/25",
  sticker: "bg-warning/25",
  text: "bg-brand/25",
  music: "bg-theme-purple/25",
  audio: "bg-sky-500/25",
};
