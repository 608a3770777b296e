import type { Size, WindowSettings } from "#shell/contract";
import { answerPage } from "./channels.ts";
import { bundlePageScript } from "./page-script.ts";
import { decideWindow } from "./policy.ts";
import { openInSystemBrowser } from "./system-browser.ts";

const windowSize: Size = { width: 1440, height: 900 };
const signInSize: Size = { width: 500, height: 600 };

/** The one kind of window that the application has, and what its pages may open. */
export async function describeWindow(application: string): Promise<WindowSettings> {
  const { platform } = process;
  return {
    address: application,
    size: windowSize,
    minimumSize: { width: 1200, height: 700 },
    backgroundColor: "#0a0a0a",
    pageScript: await bundlePageScript({ platform, application, windowSize, signInSize }),
    answer: answerPage,

    // The page script has decided about most windows. This meets the rest, such as a form's.
    sizeOfOpened(address) {
      switch (decideWindow(address, application)) {
        case "application":
          return windowSize;
        case "sign-in":
          return signInSize;
        case "system-browser":
          openInSystemBrowser(address).catch((error) => console.error(error));
          return undefined;
        case "refused":
          return undefined;
      }
    },
  };
}
