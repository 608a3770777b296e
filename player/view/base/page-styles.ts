/** For style sheets that come as text ("?inline"): whoever shows the page needs no file of ours. */
export function addPageStyles(css: string): void {
  if (typeof document === "undefined") return;
  const style = document.createElement("style");
  style.textContent = css;
  document.head.append(style);
}
