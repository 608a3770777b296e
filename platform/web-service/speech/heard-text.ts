/** What the recogniser writes, and how it shows that it misheard. */

/** The same words four times in a row, "noooo…" without an end, or more words than anybody can say. */
export function goesInCircles(text: string, seconds: number): boolean {
  if (/(\S{1,12}?)\1{11}/.test(text)) return true;
  const words = text.toLowerCase().split(/\s+/);
  if (words.length > 6 * seconds + 3) return true;
  for (let length = 1; length <= 12; length++) {
    let repeated = 0;
    for (let at = length; at < words.length; at++) {
      repeated = words[at] === words[at - length] ? repeated + 1 : 0;
      if (repeated === 3 * length) return true;
    }
  }
  return false;
}

/**
 * Signs that the vocabulary lacks come byte by byte, notes stand around what sounds like a song, and "I" is small now
 * and then.
 */
export function spell(heard: string): string {
  return heard
    .replace(/(?:<0x[\dA-F]{2}>)+/g, (bytes) =>
      Buffer.from(bytes.replace(/<0x|>/g, ""), "hex").toString(),
    )
    .split(/[\s♪]+/)
    .join(" ")
    .trim()
    .replace(/(?<!\S)i(?=[\s,?!'’]|\.?$)/g, "I");
}

/** The recogniser leaves out the punctuation of whole pieces now and then, and mostly hears it in their halves. */
export function lacksPunctuation(text: string): boolean {
  return text.split(/\s+/).length > 25 && !/[.,?!]/.test(text);
}
