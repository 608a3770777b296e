export { BMVideoProjectModel, Color, PaddingAreaOptionsType } from "#editor-kernel/contract";
export { BMModelConstants } from "./draft/constants.ts";
export { ModelUtility } from "./draft/modelUtility.ts";
export { KEvents } from "./vocabulary/events.ts";
