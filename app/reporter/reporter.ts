import type { AccountInfo, ExportParameters, WaitListForm } from "#app/contract";
import type { CommonFields } from "#telemetry";
import { isServiceError } from "../service/refusal.ts";
import { eventLogger, nameUser } from "./telemetry.ts";

/** A failure stays here, because pages report and go on. */
function guard(report: () => void): void {
  try {
    report();
  } catch (error) {
    console.warn("An event was not reported", error);
  }
}

/** Reports without a user from now on. */
export function initReporter(): void {
  guard(() => nameUser(""));
}

type Kind = "CLICK" | "SHOW" | "CUSTOM";

function report(kind: Kind, action: string, params?: CommonFields): void {
  guard(() => eventLogger()?.collect(kind, action, params));
}

const click = (action: string) => () => report("CLICK", action);
const show = (action: string) => () => report("SHOW", action);
const custom = (action: string) => () => report("CUSTOM", action);

interface ErrorReport extends Partial<AccountInfo> {
  error: string;
  href: string;
  userAgent: string;
}

/** One method for each thing that the pages tell about. They call it and go on. */
export const reporter = {
  /** Later events carry this user: the e-mail address, or the account's id without one. */
  updateUserId(user: string): void {
    guard(() => nameUser(user));
  },

  onEventClick(event: string, page: string, detail?: CommonFields): void {
    report("CLICK", event, { page, ...detail });
  },
  onEventShow(event: string, page: string): void {
    report("SHOW", event, { page });
  },
  onEventTry(button: string): void {
    report("CLICK", button);
  },
  onElementShow(element: string): void {
    report("SHOW", element);
  },

  // Failures
  onErrorBoundary(failure: ErrorReport): void {
    // The window is empty now, and its user will close it.
    guard(() => eventLogger()?.sendImmediately("CUSTOM", "ERROR_BOUNDARY", { ...failure }));
  },
  onApiError(error: unknown): void {
    // As text, because an error's own fields don't survive being sent.
    const detail = isServiceError(error) ? error.detail : undefined;
    report("CUSTOM", "API_ERROR", { error: String(error), detail });
  },
  onGenerateFailed(failure: { feature: string; data: unknown }): void {
    report("CUSTOM", "GENERATE_FAILED", failure);
  },
  onPlayerError(payload?: unknown): void {
    report("CUSTOM", "PLAYER_ERROR", { payload });
  },

  // Layout
  onEnterLumoraApp: show("LUMORA_APP"),
  onSmartClipGuideClick: click("SMART_CLIP_GUIDE"),
  onMarvidGuideClick: click("MARVID_GUIDE"),
  onAICaptionGuideClick: click("AI_CAPTION_GUIDE"),

  // Home page
  onSmartClipCardClick: click("SMART_CLIP_CARD"),
  onMarvidCardClick: click("MARVID_CARD"),
  onAICaptionCardClick: click("AI_CAPTION_CARD"),
  onCNYCardClick: click("CNY_CARD"),
  onValentinesDayCardClick: click("VALENTINES_DAY_CARD"),
  onAiImageGenerationCardClick: click("AI_IMAGE_GENERATION_CARD"),
  onVirtualTryOnCardClick: click("VIRTUAL_TRY_ON_CARD"),
  onAiBackgroundCardClick: click("AI_BACKGROUND_CARD"),
  onRemoveBackgroundCardClick: click("REMOVE_BACKGROUND_CARD"),
  onChristmasExperienceShow: show("CHRISTMAS_EXPERIENCE"),
  onChristmasExperienceClose: click("CHRISTMAS_EXPERIENCE_CLOSE"),

  // Editor
  onTutorialOpenClick: click("TUTORIAL_OPEN"),
  onAiCaptionTutorialShow: show("AI_CAPTION_TUTORIAL"),
  onAiCaptionTutorialStart: custom("AI_CAPTION_TUTORIAL_START"),
  onAiCaptionTutorialFinish: custom("AI_CAPTION_TUTORIAL_FINISH"),
  onSubtitleExport(format: string): void {
    report("CLICK", "SUBTITLE_EXPORT", { format });
  },
  onEditorExport(parameters: ExportParameters): void {
    report("CLICK", "EDITOR_EXPORT", { ...parameters });
  },

  // AI tools
  onVirtualTryOnMenuClick: click("VIRTUAL_TRY_ON_MENU"),
  onAiBackgroundMenuClick: click("AI_BACKGROUND_MENU"),
  onRemoveBackgroundMenuClick: click("REMOVE_BACKGROUND_MENU"),
  onAiImageGenerationMenuClick: click("AI_IMAGE_GENERATION_MENU"),
  onVirtualTryOnSubmitClick: click("VIRTUAL_TRY_ON_SUBMIT"),
  onAiBackgroundSubmitClick: click("AI_BACKGROUND_SUBMIT"),
  onRemoveBackgroundSubmitClick: click("REMOVE_BACKGROUND_SUBMIT"),
  onAiImageGenerationSubmitClick: click("AI_IMAGE_GENERATION_SUBMIT"),
  onVirtualTryOnDownloadClick: click("VIRTUAL_TRY_ON_DOWNLOAD"),
  onAiBackgroundDownloadClick: click("AI_BACKGROUND_DOWNLOAD"),
  onRemoveBackgroundDownloadClick: click("REMOVE_BACKGROUND_DOWNLOAD"),
  onAiImageGenerationDownloadClick: click("AI_IMAGE_GENERATION_DOWNLOAD"),

  // AI captions
  onAICaptionSubmitTask: click("AI_CAPTION_SUBMIT"),

  // Script to video
  onVoruzFirstNext: click("VORUZ_FIRST_NEXT"),
  onVoruzSecondNext: click("VORUZ_SECOND_NEXT"),
  onVoruzShowBatchDownload: show("VORUZ_BATCH_DOWNLOAD"),
  onVoruzBatchDownload: click("VORUZ_BATCH_DOWNLOAD"),
  onVoruzPlay: click("VORUZ_PLAY"),

  // Long to short
  onSmartClipFirstNext: click("SMART_CLIP_FIRST_NEXT"),
  onSmartClipSecondNext: click("SMART_CLIP_SECOND_NEXT"),
  onSmartClipShowBatchDownload: show("SMART_CLIP_BATCH_DOWNLOAD"),
  onSmartClipDownload: click("SMART_CLIP_DOWNLOAD"),
  onSmartClipBatchDownload: click("SMART_CLIP_BATCH_DOWNLOAD"),
  onSmartClipPlay: click("SMART_CLIP_PLAY"),
  onSmartClipAiCaption: click("SMART_CLIP_AI_CAPTION"),

  // Wait list
  onSubmitWaitlistQuery(form: {
    email: string;
    formData: WaitListForm["answers"];
    datetime: string;
  }): void {
    report("CUSTOM", "SUBMIT_WAITLIST", form);
  },
};
