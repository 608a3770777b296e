/**
 * The creation pages and the asset library. Each is a script of its own, which its loader fetches;
 * only the campaign pages, which advertisements lead to, and the frame of the captions dialog come with the
 * application's main script.
 */
export { CNY, Valentine } from "./campaigns/campaign-pages.tsx";
export { AICaptionsDialog } from "./captions/ai-captions-dialog.tsx";
export const loadHome = async () => (await import("./home/home-page.tsx")).Home;
export const loadHomeAssets = async () => (await import("./assets/home-assets.tsx")).HomeAssets;
export const loadProcess = async () => (await import("./process/process-page.tsx")).Process;
export const loadTools = async () => (await import("./ai-tools/tools-page.tsx")).Tools;
export const loadWaitList = async () => (await import("./wait-list/wait-list-page.tsx")).WaitList;
