import type { CSSProperties } from "react";
import type { VectorIcon } from "./registry.ts";

const SVG_NAMESPACE = "http://www.w3.org/2000/svg";

let rootSVG: SVGSVGElement | undefined;
let iconSheet: CSSStyleSheet | undefined;

/** The hidden container that holds one symbol for each icon drawn so far. */
export function getRootSVG(): SVGSVGElement {
  if (!rootSVG) {
    rootSVG = document.createElementNS(SVG_NAMESPACE, "svg");
    rootSVG.setAttribute("class", "orvik-root-svg");
    rootSVG.setAttribute("aria-hidden", "true");
    (document.body ?? document.documentElement).append(rootSVG);
  }
  return rootSVG;
}

function createIconSheet(): CSSStyleSheet {
  const style = document.createElement("style");
  (document.head ?? document.documentElement).append(style);
  const { sheet } = style;
  if (!sheet) throw new Error("The page refused the icons' style sheet");
  sheet.insertRule(".orvik-root-svg{position:absolute;width:0;height:0;overflow:hidden}");
  sheet.insertRule(".svgfont{fill:currentColor}", 1);
  sheet.insertRule("@media (prefers-color-scheme:dark){}", 2);
  return sheet;
}

/** The icons' style sheet and its last rule, the block for a dark system colour scheme. */
export function getRootRules(): [
  sheet: CSSStyleSheet,
  darkIndex: number,
  darkBlock: CSSMediaRule,
  darkRuleCount: number,
] {
  iconSheet ??= createIconSheet();
  const darkIndex = iconSheet.cssRules.length - 1;
  const darkBlock = iconSheet.cssRules[darkIndex];
  if (!(darkBlock instanceof CSSMediaRule)) throw new Error("The icons' dark colours are gone");
  return [iconSheet, darkIndex, darkBlock, darkBlock.cssRules.length];
}

/** Puts an icon's shapes and colours into the page, unless they are there already. */
export function injectSymbol(symbolId: string, icon: VectorIcon): void {
  if (document.getElementById(symbolId)) return;
  const [, , markup, color, darkColor] = icon;
  const [sheet, darkIndex, darkBlock, darkRuleCount] = getRootRules();

  const symbol = document.createElementNS(SVG_NAMESPACE, "symbol");
  symbol.setAttribute("viewBox", "0 0 1024 1024");
  symbol.id = symbolId;
  symbol.innerHTML = markup;
  getRootSVG().append(symbol);

  sheet.insertRule(`.${symbolId}{color:${color}}`, darkIndex);
  if (darkColor) darkBlock.insertRule(`.${symbolId}-dual{color:${darkColor}}`, darkRuleCount);
}

const toLength = (size: number | string) => (typeof size === "number" ? `${size}px` : size);

/** The caller's own style wins over `size` and `color`. */
export function iconStyle(
  size: number | string | undefined,
  color: string | undefined,
  style: CSSProperties | undefined,
): CSSProperties | undefined {
  if (!size && !color) return style;
  return {
    ...(size && { width: toLength(size), height: toLength(size) }),
    ...(color && { color }),
    ...style,
  };
}
