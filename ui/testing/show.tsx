import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { onTestFinished } from "vitest";
import { setLocale, startTexts } from "#i18n";
import "../theme.css";

/** Puts widgets on the test page, in English, until the test ends or the answer is called. */
export function show(widgets: ReactNode): () => void {
  setLocale("en");
  startTexts();
  document.documentElement.className = "dark";
  const place = document.body.appendChild(document.createElement("div"));
  const root = createRoot(place);
  const remove = () => {
    flushSync(() => root.unmount());
    place.remove();
  };
  onTestFinished(remove);
  flushSync(() => root.render(widgets));
  return remove;
}
