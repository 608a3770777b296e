export { BLOCKMERE_WASM_NAME, WORKER_BUNDLE_NAME } from "#editor-kernel/contract";

/** The version of the kernel; the engine's files are paired with it. */
export const KERNEL_VERSION = "1.1.11-beta-13";

const HOSTS = ["static-1.lumora.example", "static-2.lumora.example"];
const FOLDER = "/bs2/video-blockmere-resources/cloud_editor/resource/";

/** Default location of the engine's module, on a host picked anew by each call. */
export function BLOCKMERE_WASM_CDN_URL(): string {
  return `https://${pickHost()}${FOLDER}blockmere.wasm.${KERNEL_VERSION}.br`;
}

/** Default location of the worker's script. The hosts serve it behind two slashes. */
export function WORKER_BUNDLE_CDN_URL(): string {
  return `https://${pickHost()}${FOLDER}/editor-kernel-worker-bundle.${KERNEL_VERSION}.js`;
}

function pickHost(): string {
  return HOSTS[Math.floor(Math.random() * 10_000) % HOSTS.length] ?? "";
}
