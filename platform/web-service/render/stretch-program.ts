/*
 * Draws a stretch through workApart, handing on frame counts without waiting for tell.
 */
import { workApart } from "../jobs/work-apart.ts";
import { drawStretch, type Stretch } from "./draw-stretch.ts";

workApart<Stretch, number>((stretch, signal, tell) =>
  drawStretch(stretch, signal, (frames) => void tell(frames)),
);
