export { LiveShiftType } from "#player/base";
export { type PlayerConfiguration, VeskPlayerKernel } from "./stand-in.ts";
