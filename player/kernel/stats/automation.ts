import { MediaCapabilities } from "../source/capabilities.ts";

/** Whether a program watches in place of a person; empty when nothing speaks for it. */
export const AutomationVerdict = { none: "", probably: "probably", maybe: "maybe" } as const;

export type AutomationVerdict = (typeof AutomationVerdict)[keyof typeof AutomationVerdict];

const ROBOT_NAMES = /headless|spider|[a-z\d]+bot[^a-z\d]/;

/** Found once for each page. */
export const automationVerdict = judge();

function judge(): AutomationVerdict {
  const { window: page, document, navigator } = globalThis;
  const { none, probably, maybe } = AutomationVerdict;
  if (!page || !document) return none;
  if (navigator.webdriver || ROBOT_NAMES.test(navigator.userAgent.toLowerCase())) return probably;
  if (page.innerWidth <= 0 && page.innerHeight <= 0) return probably;
  if (MediaCapabilities.isMSEAvailable() && !MediaCapabilities.isMSECodecCapabilityNormal())
    return maybe;
  try {
    return draws() === false ? maybe : none;
  } catch {
    return probably;
  }
}

/** Whether a canvas keeps what is drawn on it; nothing where there is none. */
function draws(): boolean | undefined {
  const canvas = document.createElement("canvas");
  canvas.width = 4;
  canvas.height = 4;
  const context = canvas.getContext("2d");
  if (!context) return undefined;
  context.fillStyle = "white";
  context.fillRect(0, 0, 4, 4);
  return context.getImageData(0, 0, 4, 4).data.some((byte) => byte !== 0);
}
