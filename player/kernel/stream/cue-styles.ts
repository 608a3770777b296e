const FOR_CUES = /::cue(\([^()]*(\([^()]*\)[^()]*)*\))?$/;

/**
 * The rules of a subtitle file that style its cues, and nothing else. The file may come from anywhere,
 * and what stands in the page's head reaches the whole page.
 */
export function keepCueStyles(style: string): string {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(style);
  const isHarmless = (rule: CSSRule) =>
    rule instanceof CSSStyleRule &&
    rule.cssRules.length === 0 &&
    // Commas inside parentheses belong to one selector.
    rule.selectorText.split(/,(?![^(]*\))/).every((selector) => FOR_CUES.test(selector.trim())) &&
    !/url\(/i.test(rule.cssText);
  return [...sheet.cssRules]
    .filter(isHarmless)
    .map(({ cssText }) => cssText)
    .join("\n");
}
