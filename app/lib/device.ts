/** Whether the browser has the engine that the editor is made for. */
export function isBlinkBrowser(): boolean {
  return chromeVersion() > 0;
}

export function isChromeVersionGreaterThan84(): boolean {
  return chromeVersion() > 84;
}

/** 0 for any other browser. */
function chromeVersion(): number {
  return Number(/Chrom(?:e|ium)\/(\d+)/.exec(navigator.userAgent)?.[1] ?? 0);
}

export const device = {
  isMac: () => /\bMacintosh\b/.test(navigator.userAgent),
};

/** The colour that the theme gives a style variable such as "--brand". */
export function getCssVariableColor(name: string): string {
  return getComputedStyle(document.documentElement).getPropertyValue(name).trim();
}
