import { playerSettings, WasmDecoder } from "#player/base";
import type { DecLibUrls } from "../contracts.ts";

interface Library {
  /** Under it the library lies in local storage. */
  key: string;
  /** What the names of all its files begin with. */
  path: string;
  /** And what they end with. */
  version: string;
  /** Of the builds for threads, where it is another one. */
  threadsVersion?: string;
}

const tz265: Library = { key: "vesk-tz265-lib", path: "vq265/libvq265dec", version: "-4" };
const qrx6: Library = { key: "vesk-decqrx6-lib", path: "qrx6/qrx-decoder", version: "-2" };

const libraries: Record<WasmDecoder, Library> = {
  [WasmDecoder.h265]: { key: "vesk-dec265-lib", path: "265/vesk-dec265", version: "-10" },
  [WasmDecoder.tz265]: tz265,
  [WasmDecoder.qrx3]: {
    key: "vesk-decqrx-lib",
    path: "qrx/qrx-decoder",
    version: "-1",
    threadsVersion: "-2",
  },
  [WasmDecoder.qrx4]: { key: "vesk-decqrx4-lib", path: "qrx4/qrx-decoder", version: "-1" },
  [WasmDecoder.qrx5]: qrx6,
  [WasmDecoder.qrx6]: qrx6,
  [WasmDecoder.qrx30]: { key: "vesk-decqrx30-lib", path: "qrx30/10/libqrx30dec", version: "" },
};

/** Below the base address of the settings. An unknown kind has the HEVC library. */
export function getDecLibURL(kind: WasmDecoder): DecLibUrls {
  const { key, path, version, threadsVersion = version } = libraries[kind] ?? tz265;
  const start = `${playerSettings.decoderUrl ?? ""}${path}`;
  const plain = `${start}${version}`;
  const threads = `${start}-threads${threadsVersion}`;
  const simdThreads = `${start}-simd-threads${threadsVersion}`;
  return {
    key,
    lib: `${plain}.wasm`,
    libS: `${start}-simd${version}.wasm`,
    libT: `${threads}.wasm`,
    libST: `${simdThreads}.wasm`,
    js: `${plain}.js`,
    jsT: `${threads}.js`,
    jsST: `${simdThreads}.js`,
    jsW: `${threads}.worker.js`,
  };
}

/** Under which decoder libraries lie in local storage. */
export const libraryKeys: readonly string[] = [
  ...new Set(Object.values(libraries).map(({ key }) => key)),
];
