import { useAtomValue } from "jotai";
import { useEffect, useEffectEvent, useState } from "react";
import { getErrorMsgFromServer, isChromeVersionGreaterThan84, toast } from "#app";
import { useTranslation } from "#i18n";
import { userGuideManager } from "#ui";
import { fetchStyles } from "../caption-style/style-templates.ts";
import { blockmere } from "../preview/engine/blockmere.ts";
import { saveOnLeaving } from "../saving/save-on-leaving.ts";
import { useSaveMoments } from "../saving/use-save-moments.ts";
import { fontListAtom } from "../state/caption-style.ts";
import { BrowserUpgradePage } from "./browser-upgrade-page.tsx";
import { EditorErrorPage } from "./editor-error-page.tsx";
import { EditorLayout } from "./editor-layout.tsx";
import { EditorProgressPage } from "./editor-progress-page.tsx";
import { loadFonts } from "./load-fonts.ts";
import { cleanupEditorPage } from "./open-project.ts";
import { TutorialDialog } from "./tutorial-dialog.tsx";
import { useOpening } from "./use-opening.ts";
import { useOtherWindows } from "./use-other-windows.ts";

/** One project in the editor, from its first request to its last save. */
export function EditorPage({ projectId }: { projectId: string }) {
  const { t } = useTranslation();
  const hasFonts = useAtomValue(fontListAtom).length > 0;
  const [hasStyles, setHasStyles] = useState(false);
  // New captions come in the first style.
  const { state, error } = useOpening(projectId, hasFonts && hasStyles);
  const isSlow = useIsSlow();
  useSaveMoments(projectId);
  useOtherWindows(projectId, state === "open");

  useEffect(() => {
    const loading = new AbortController();
    void loadFonts(loading.signal);
    void fetchStyles("Failed to fetch font styles:").then(() => setHasStyles(true));
    // It starts while the project is on its way. The preview tries again, and tells of a failure.
    blockmere.asyncInitBlockmere().catch(() => {});
    return () => loading.abort();
  }, []);

  const leave = useEffectEvent(() => {
    void saveOnLeaving(projectId, t);
    cleanupEditorPage();
  });
  // Only after the panels have gone, which keep what was still being written.
  useEffect(() => () => queueMicrotask(leave), []);

  const greet = useEffectEvent(() => {
    if (userGuideManager.getGuideActivateStatus(FIRST_CAPTION_GUIDE)) return;
    toast.info(t("AI auto-editing has been completed. Lumora supports further manual editing."), {
      duration: 3000,
    });
    userGuideManager.recordActivatedGuide(FIRST_CAPTION_GUIDE);
  });
  useEffect(() => {
    if (state === "open") greet();
  }, [state]);

  if (!isChromeVersionGreaterThan84()) return <BrowserUpgradePage />;
  if (state === "missing") return <EditorErrorPage reason={t("This project no longer exists")} />;
  if (state === "unreadable")
    return (
      <EditorErrorPage
        reason={t("The saved edit of this project can't be read. It stays as it is.")}
      />
    );
  if (state === "open")
    return (
      <>
        <TutorialDialog />
        <EditorLayout />
      </>
    );
  const progress = isSlow ? 80 : 13;
  const problem =
    getErrorMsgFromServer(error) || t("Something went wrong on our side. Please try again later.");
  return <EditorProgressPage progress={progress} problem={error ? problem : undefined} />;
}

const FIRST_CAPTION_GUIDE = "editor_first_caption_sonner";

/** True after half a second. */
function useIsSlow(): boolean {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), 500);
    return () => clearTimeout(timer);
  }, []);
  return isSlow;
}
