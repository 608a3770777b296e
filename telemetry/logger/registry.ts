/*
 * Keeps one registry of loggers and logger classes on the page's window, where code that loads
 * later finds the same one, so that silencing reaches the loggers listed there.
 */
import type { LoggerRegistry, PublishedLogger, Silenceable } from "../shared/page-globals.ts";
import { attempt, pageWindow } from "../shared/page-window.ts";

const SILENCE_KEY = "SONDREL_SILENCED";

function createRegistry(): LoggerRegistry {
  const instances: Silenceable[] = [];
  return {
    _silenced: Boolean(attempt(() => pageWindow().sessionStorage.getItem(SILENCE_KEY))),
    constructors: [],
    instances,
    silence(flag) {
      // Session storage outlives a reload of the tab, so the next registry starts out silenced
      // until the flag is taken away.
      attempt(() => {
        const store = pageWindow().sessionStorage;
        if (flag) store.setItem(SILENCE_KEY, "1");
        else store.removeItem(SILENCE_KEY);
      });
      for (const logger of instances) logger.silence(flag);
    },
  };
}

const page = pageWindow();
page._SONDREL ??= createRegistry();
export const registry = page._SONDREL;

/** Puts the class where the code of other teams in the page looks for it. */
export function publishLogger(loggerClass: PublishedLogger): void {
  if (page._GLOBAL_VQ_SONDREL_) page._GLOBAL_VQ_SONDREL_.Factory = loggerClass;
  else page.Sondrel = loggerClass;
  const { constructors } = registry;
  if (!constructors || constructors.includes(loggerClass)) return;
  // push answers the new length, so the first class gets 0; a class already listed has returned
  // above and keeps its number.
  loggerClass._classId = constructors.push(loggerClass) - 1;
}
