/** The editor's scripts are large, and so may be its project: both are on their way before it is shown. */

import { matchPath } from "react-router";
import { expectProject } from "../service/projects.ts";
import { DEFAULT_NEW_PATH } from "../settings.ts";
import { LStorage } from "../storage.ts";

const fetchScripts = () => Promise.all([import("./render-engine.ts"), import("#editor")]);

/** The editor's page, for its route. */
export async function loadEditor() {
  expectOpenedProject();
  const [{ provideRenderEngine }, { Editor, initHistorySubscription }] = await fetchScripts();
  provideRenderEngine();
  initHistorySubscription();
  return Editor;
}

/** Called when the page starts: one that opens at a project still has to ask who is signed in. */
export function prepareEditor(): void {
  if (!LStorage.getBearer()) return;
  // The route tries again, and tells of a failure.
  const prepare = () => void fetchScripts().catch(() => {});
  if (expectOpenedProject()) prepare();
  else requestIdleCallback(prepare);
}

/** Whether the page's address is that of a project. */
function expectOpenedProject(): boolean {
  const match = matchPath(`${DEFAULT_NEW_PATH}/editor/:projectId`, location.pathname);
  const { projectId } = match?.params ?? {};
  if (projectId) expectProject(projectId);
  return projectId !== undefined;
}
