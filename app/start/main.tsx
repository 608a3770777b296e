import { createRoot } from "react-dom/client";
import { getLocale, startTexts } from "#i18n";
import { playerSettings } from "#player/base";
import { setGuideFlags } from "#ui";
import { startMonitor } from "../reporter/telemetry.ts";
import {
  CLOCK_SYNC_URL,
  DECODER_URL,
  LOG_COLLECTOR_URL,
  TEXT_PACK_FOLDER,
  TEXT_PACK_HOSTS,
} from "../settings.ts";
import { hideProviderAnswer } from "../sign-in/federated/redirect.ts";
import { LStorage } from "../storage.ts";
import { App } from "./app.tsx";
import { prepareEditor } from "./load-editor.ts";

// Before the event logger and everything else that reports the page's address.
hideProviderAnswer();

// The first render needs the texts.
const texts = startTexts({ packFolder: TEXT_PACK_FOLDER, fallbackHosts: TEXT_PACK_HOSTS });

/** A screen reader takes its voice from it, so it names the language that is really shown. */
const nameLanguage = () => {
  const { locale, fallbackLocale, messages } = texts;
  document.documentElement.lang = messages.has(locale) ? locale : fallbackLocale;
};
nameLanguage();
texts.on("LOCALE_CHANGED", nameLanguage);
texts.on("MESSAGES_CHANGED", nameLanguage);

// The user may have chosen another one in another window.
window.addEventListener("focus", () => {
  const chosen = getLocale();
  if (chosen !== texts.locale) texts.changeLocale(chosen);
});

setGuideFlags(LStorage);
playerSettings.clockSyncUrl = CLOCK_SYNC_URL;
playerSettings.decoderUrl = DECODER_URL;
playerSettings.logCollectors = { production: LOG_COLLECTOR_URL };

const root = document.getElementById("root");
if (!root) throw new Error('The start page has no element "root".');
createRoot(root).render(<App />);
startMonitor();
prepareEditor();
