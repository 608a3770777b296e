const VERSION = 1;

/** Guards a log against what else may write to the same storage. */
export function fletcher16(text: string): number {
  let first = 0;
  let second = 0;
  for (let index = 0; index < text.length; index++) {
    first = (first + text.charCodeAt(index)) % 255;
    second = (second + first) % 255;
  }
  return second * 256 + first;
}

/** The form in which an envelope is kept. */
export function packEnvelope(value: string): string {
  const record = JSON.stringify({ version: VERSION, value, checkSum: fletcher16(value) });
  // Base64 takes single bytes.
  return btoa(
    record.replace(/[\u0080-\uffff]/g, (character) => {
      return `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`;
    }),
  );
}

/** Nothing for what is no kept envelope, or a damaged one. */
export function unpackEnvelope(packed: unknown): string | undefined {
  if (typeof packed !== "string") return undefined;
  try {
    const { version, value, checkSum } = JSON.parse(atob(packed));
    const isWhole =
      version === VERSION && typeof value === "string" && checkSum === fletcher16(value);
    return isWhole ? value : undefined;
  } catch {
    return undefined;
  }
}
