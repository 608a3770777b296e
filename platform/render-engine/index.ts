export { loadRenderEngine } from "./loader.ts";
export { packagedEngine } from "./packaged-engine.ts";
