import { useEffect } from "react";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { useLeaveHandler } from "../shared/use-leave-handler.ts";
import { isUnsaved, startSaving } from "./save-project.ts";

/** Milliseconds. Together two minutes: a crash takes no more of the user's work. */
const AUTO_SAVE_INTERVAL = 90_000;
const LONGEST_WAIT = 30_000;

/** Saves the open project when the user asks for it, from time to time, and when the window would close. */
export function useSaveMoments(projectId: string): void {
  useShortcut(SHORTCUT_ACTIONS.SAVE_PROJECT, () => startSaving(projectId));

  useLeaveHandler(
    (leave) => {
      if (!isUnsaved(projectId)) return;
      leave.preventDefault();
      startSaving(projectId);
    },
    { priority: 101 },
  );

  useEffect(() => {
    const save = () => {
      if (isUnsaved(projectId)) startSaving(projectId);
    };
    // Only when the page has nothing else to do: a long project takes a moment to write down.
    const timer = setInterval(
      () => requestIdleCallback(save, { timeout: LONGEST_WAIT }),
      AUTO_SAVE_INTERVAL,
    );
    return () => clearInterval(timer);
  }, [projectId]);
}
