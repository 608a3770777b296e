/** Devices whose clipboard interface says yes and copies nothing. */
const unreliable = [
  () => /\bMicroMessenger\b/.test(navigator.userAgent),
  () => /\bAndroid\b.*; wv\)/.test(navigator.userAgent),
];

/** Puts a text on the clipboard, also on a phone or a page without a secure address. */
export async function copyTextMobile(text: string): Promise<void> {
  const isReliable = window.isSecureContext && !unreliable.some((isSo) => isSo());
  if (navigator.clipboard && isReliable) return navigator.clipboard.writeText(text);

  const area = document.createElement("textarea");
  area.value = text;
  area.style.cssText = "position: fixed; left: -999999px; opacity: 0";
  document.body.append(area);
  try {
    area.focus();
    area.select();
    if (!document.execCommand("copy")) throw new Error("The copy command was refused.");
  } finally {
    area.remove();
  }
}
