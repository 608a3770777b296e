import { isRecord } from "#player/base";
import type { PlayerSource } from "../../base/options.ts";

/** One of several sources with the same content. */
export interface SourceLine {
  /** A function is asked each time, so that the text can follow the language. */
  label: string | (() => string);
  src: PlayerSource;
}

export interface SourceLineList {
  list?: SourceLine[];
  /** Index of the line to start with. */
  selected?: number;
}

export const isSourceLineList = ({ list, selected }: SourceLineList) =>
  Array.isArray(list) &&
  list.every(isSourceLine) &&
  (selected === undefined || typeof selected === "number");

function isSourceLine(line: unknown): boolean {
  return (
    isRecord(line) &&
    "label" in line &&
    ["string", "function"].includes(typeof line.label) &&
    "src" in line &&
    line.src !== undefined
  );
}
