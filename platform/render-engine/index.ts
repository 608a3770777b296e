export { loadRenderEngine } from "./loader.ts";
export { packagedEngine } from "./packagedEngine.ts";
