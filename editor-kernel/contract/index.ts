export type * from "./abi.ts";
export * from "./draft.generated.js";
export * from "./frameGeometry.ts";
export * from "./mainTrack.ts";
export type { MessageType } from "./messageType.ts";
export * from "./plan.ts";
export type * from "./protocol.ts";
export * from "./stillImages.ts";
export * from "./textLayout.ts";
