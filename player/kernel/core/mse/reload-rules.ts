import type { Destroyable } from "#player/base";
import type { KernelContext } from "../../context/kernel-context.ts";
import { FallbackType } from "../../fallback/fallback-type.ts";
import type { FlvLiveReload } from "../../fallback/flv-live-reload.ts";
import { createFallback } from "../../fallback/rules.ts";

/** Each changes something about the load. */
const kinds = [
  FallbackType.USE_BACKUP,
  FallbackType.NO_WORKER,
  FallbackType.NALU_START_CODE,
  FallbackType.DROP_V_FRAME,
  FallbackType.SWAP_REMUX_TYPE,
  FallbackType.SWAP_AUDIO_CODECSTR,
  FallbackType.SWAP_WASM_DECODER,
] as const;

/** Registers what gets over an error by loading again. */
export function registerReloadRules(
  context: KernelContext,
  reconnection: FlvLiveReload,
  reload: () => void,
): Destroyable[] {
  const { fallback } = context;
  return [
    fallback.register(FallbackType.FLV_LIVE_RELOAD, reconnection.setRetryFunc(reload)),
    ...kinds.map((kind) =>
      fallback.register(kind, createFallback(kind, context).setRetryFunc(reload)),
    ),
  ];
}
