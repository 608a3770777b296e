// What needs no engine: the editor's rules take it without the player.
export { BMModelConstants } from "./constants.ts";
export { ModelUtility } from "./model-utility.ts";
