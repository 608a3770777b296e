import type { EngineSource } from "#editor-kernel/contract";

let source: EngineSource | undefined;

/** Says where the render engine comes from. The application does so before any preview. */
export function setEngineSource(engineSource: EngineSource): void {
  source = engineSource;
}

export function getEngineSource(): EngineSource | undefined {
  return source;
}
