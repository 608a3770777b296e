/** The draft as the service keeps it: its encoded message as Base64. */

import { BMVideoProjectModel } from "#draft";
import { fromBase64, toBase64 } from "./base64.ts";

export function encodeDraft(draft: BMVideoProjectModel): string {
  return toBase64(BMVideoProjectModel.encode(draft).finish());
}

/** Throws on a text that holds no draft. */
export function decodeDraft(text: string): BMVideoProjectModel {
  return BMVideoProjectModel.decode(fromBase64(text));
}
