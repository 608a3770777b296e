import type { DesktopApi } from "#app/contract";
import type { Size } from "#shell/contract";
import type { BridgeSettings } from "./bridge-settings.ts";
import { decideWindow } from "./policy.ts";

const sameWindow = ["_self", "_parent", "_top"];

/**
 * Applies the window policy where the page asks, because a page must learn at once that it gets no
 * window. It covers script and links.
 */
export function openWindowsByPolicy(settings: BridgeSettings, desktopAPI: DesktopApi) {
  const open = window.open.bind(window);

  window.open = (address = "", target = "_blank", features = "") => {
    if (sameWindow.includes(target)) return open(address, target, features);

    // No address asks for an empty window, and not for this page once more.
    const asked = address || "about:blank";
    const absolute = URL.canParse(asked, document.baseURI)
      ? new URL(asked, document.baseURI).href
      : "";
    switch (decideWindow(absolute, settings.application)) {
      case "application":
        return open(absolute, target, windowFeatures(settings.windowSize, features));
      case "sign-in":
        return open(absolute, target, windowFeatures(settings.signInSize, features));
      case "system-browser":
        void desktopAPI.openExternal(absolute);
        return null;
      case "refused":
        return null;
    }
  };

  function followLink(event: MouseEvent) {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (event.defaultPrevented || !link?.href || link.hasAttribute("download")) return;

    const { target, relList } = link;
    const asksForWindow = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
    if (!asksForWindow && (target === "" || sameWindow.includes(target))) return;

    event.preventDefault();
    const keepsOpener = relList.contains("opener");
    window.open(link.href, asksForWindow ? "_blank" : target, keepsOpener ? "" : "noopener");
  }
  // On the window, so that the page's own handlers have had their say.
  window.addEventListener("click", followLink);
  window.addEventListener("auxclick", (event) => {
    if (event.button === 1) followLink(event);
  });
}

/** "popup" gives a window without tabs and address bar. */
function windowFeatures({ width, height }: Size, asked: string) {
  const kept = asked.split(",").filter((feature) => /^\s*no(opener|referrer)\b/.test(feature));
  return ["popup", `width=${width}`, `height=${height}`, ...kept].join(",");
}
