import { setEngineSource } from "#editor-kernel";
import { packagedEngine } from "#platform/render-engine";

/** Gives the editor kernel its render engine. Pages that preview drafts load this file and call it first. */
export function provideRenderEngine(): void {
  setEngineSource(packagedEngine);
}
