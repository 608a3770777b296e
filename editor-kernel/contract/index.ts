export type * from "./abi.ts";
export * from "./engine-files.ts";
export { fileHandlers } from "./file-handlers.ts";
export type { FileStoreLog } from "./file-store.ts";
export type * from "./measures.ts";
export * from "./plan.ts";
export type * from "./protocol.ts";
export { readDecodeProjects, readDecodeTimelines } from "./read-plan.ts";
