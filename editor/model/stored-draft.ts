/** The draft as the service keeps it: its encoded message as Base64. */

import { BMVideoProjectModel } from "#draft";
import { fromBase64, toBase64 } from "./base64.ts";

/** Assets that are encoded at once, which takes less than a frame. */
const PIECE = 100;

export function encodeDraft(draft: BMVideoProjectModel): Promise<Blob> {
  return toBase64(draftPieces(draft));
}

/** The encoded message. Messages one after the other are one: it has the assets of all of them. */
export function* draftPieces(draft: BMVideoProjectModel): Generator<Uint8Array> {
  for (const [name, value] of Object.entries(draft)) {
    const values: unknown[] = Array.isArray(value) ? value : [value];
    for (let from = 0; from < values.length; from += PIECE) {
      const part = Array.isArray(value) ? values.slice(from, from + PIECE) : value;
      yield BMVideoProjectModel.encode({ [name]: part }).finish();
    }
  }
}

/** Throws on a text that holds no draft. */
export function decodeDraft(text: string): BMVideoProjectModel {
  return BMVideoProjectModel.decode(fromBase64(text));
}
