import { useEffect } from "react";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { confirmOpenFields, keepOpenFields } from "../shared/open-fields.ts";
import { isUnsaved, startSaving } from "./save-project.ts";
import { sendAtOnce } from "./unsent-changes.ts";

/** Milliseconds. Together two minutes: a crash takes no more of the user's work. */
const AUTO_SAVE_INTERVAL = 90_000;
const LONGEST_WAIT = 30_000;

/**
 * Saves the open project when the user asks for it, from time to time, and when the window is left or would
 * close.
 */
export function useSaveMoments(projectId: string): void {
  // Fields stay open: whoever types on would else run the shortcuts of the page.
  useShortcut(SHORTCUT_ACTIONS.SAVE_PROJECT, () => {
    keepOpenFields();
    startSaving(projectId);
  });

  useEffect(() => {
    const askToStay = (leave: BeforeUnloadEvent) => {
      confirmOpenFields();
      if (!isUnsaved(projectId)) return;
      leave.preventDefault();
      // Who then stays a moment can close the window without a question.
      startSaving(projectId);
      sendAtOnce();
    };
    window.addEventListener("beforeunload", askToStay);
    return () => window.removeEventListener("beforeunload", askToStay);
  }, [projectId]);

  useEffect(() => {
    const save = () => {
      if (isUnsaved(projectId)) startSaving(projectId);
    };
    // The user may open the same project in the next window.
    window.addEventListener("blur", save);
    // Only when the page has nothing else to do: a long project takes a moment to write down.
    const timer = setInterval(
      () => requestIdleCallback(save, { timeout: LONGEST_WAIT }),
      AUTO_SAVE_INTERVAL,
    );
    return () => {
      window.removeEventListener("blur", save);
      clearInterval(timer);
    };
  }, [projectId]);
}
