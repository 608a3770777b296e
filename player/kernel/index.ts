export { LiveShiftType } from "#player/base";
export { type PlayerConfiguration, VeskPlayerKernel } from "./kernel.ts";
