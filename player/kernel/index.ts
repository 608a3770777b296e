export { LiveShiftType } from "#player/pipeline";
export { type PlayerConfiguration, VeskPlayerKernel } from "./kernel.ts";
