export { loadRenderEngine } from "./loader.ts";
