import { attempt, pageWindow } from "../shared/page-window.ts";
import type { Sondrel } from "./sondrel.ts";

const SILENCE_KEY = "SONDREL_SILENCED";

export interface PublishedLogger {
  /** Its place in the registry. */
  _classId?: number;
}

/** All loggers of the page. The object may have been made by somebody else, without the lists. */
export interface LoggerRegistry {
  _silenced?: boolean;
  constructors?: PublishedLogger[];
  instances?: Pick<Sondrel, "silence">[];
  /** Silences every logger of the page, and those of later pages in this window. */
  silence?(flag: boolean): void;
}

function createRegistry(): LoggerRegistry {
  const instances: Pick<Sondrel, "silence">[] = [];
  return {
    _silenced: Boolean(attempt(() => pageWindow().sessionStorage.getItem(SILENCE_KEY))),
    constructors: [],
    instances,
    silence(flag) {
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
  loggerClass._classId = constructors.push(loggerClass) - 1;
}
