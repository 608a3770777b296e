import { atom } from "jotai";
import type { SourceText } from "#i18n";

export type GuideStep = {
  /** Address of a short video. */
  media?: string;
  /** One for each line. */
  desc: SourceText[];
};

/** Remembers which guides the user has seen; the application's storage fits as it is. */
type GuideFlags = {
  getGuideStatus(guideKey: string): boolean;
  setGuideStatus(guideKey: string, seen: boolean): void;
};

const seenOnThisPage = new Set<string>();
let guideFlags: GuideFlags = {
  getGuideStatus: (guideKey) => seenOnThisPage.has(guideKey),
  setGuideStatus: (guideKey) => seenOnThisPage.add(guideKey),
};

/** Called once at start-up; until then a seen guide is remembered only as long as the page lives. */
export function setGuideFlags(flags: GuideFlags): void {
  guideFlags = flags;
}

const hoverGuideConfig: Partial<Record<string, GuideStep[]>> = {
  operation_on_close_btn: [{ desc: ["You can open the tutorial again here."] }],
  toggle_in_editor_header: [
    {
      desc: [
        "Click here to switch modes. In Clip mode, you can trim the video. In Subtitle mode, you can achieve more precise editing.",
      ],
    },
  ],
  smarttrim_in_editor_header: [
    {
      desc: [
        "To make your videos more concise, you can configure and intelligently remove silences and filler words.",
      ],
    },
  ],
};

export const userGuideManager = {
  hoverGuideConfig,
  getGuideActivateStatus: (guideKey: string): boolean => guideFlags.getGuideStatus(guideKey),
  recordActivatedGuide: (guideKey: string): void => guideFlags.setGuideStatus(guideKey, true),
  /** The editor's tutorial dialog is open. */
  dialogGuideOpen: atom(false),
  /** The tutorial has been closed for the first time. */
  dialogGuideButtonActive: atom(false),
};
