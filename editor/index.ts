/** The editor page: cut a video by its words. */

export { Editor } from "./page/editor.tsx";
export { initHistorySubscription } from "./state/history.ts";
