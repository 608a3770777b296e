/** The ways of getting over an error, as reports name them. */
export const FallbackType = {
  FLV_LIVE_RELOAD: "flvLiveReload",
  USE_BACKUP: "useBackup",
  USE_BACKUP_MULTIPART: "useBackupMultipart",
  NO_WORKER: "noWorker",
  SWAP_REMUX_TYPE: "swapRemuxType",
  SWAP_AUDIO_CODECSTR: "swapAudioCodecStr",
  NEXT_DESC: "nextDesc",
  SWAP_WASM_DECODER: "swapWasmDecoder",
  SWAP_CORE: "swapCore",
  SWAP_264: "swap264",
  RELOAD_WASM: "reloadWasm",
  DROP_V_FRAME: "dropVFrame",
  NALU_START_CODE: "naluStartCode",
} as const;

export type FallbackType = (typeof FallbackType)[keyof typeof FallbackType];
