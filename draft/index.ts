/** The draft: one project's edit, with the rules that all who write, draw or store it share. */

export * from "./cut-draft.ts";
export * from "./default-face.ts";
export * from "./draft.generated.js";
export * from "./frame-geometry.ts";
export { unbrokenParts } from "./line-breaks.ts";
export * from "./main-track.ts";
export type { MessageType } from "./message-type.ts";
export * from "./still-images.ts";
export * from "./text-layout.ts";
