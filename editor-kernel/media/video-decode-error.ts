import { ErrorCategory, type ErrorCode, ErrorInfo } from "../vocabulary/errors.ts";

/** What goes wrong while the pictures of a frame are gathered. */
export function videoDecodeError(code: ErrorCode, message: string): ErrorInfo {
  return Object.assign(new ErrorInfo(message), { category: ErrorCategory.TVD_ERROR, code });
}

export function isVideoDecodeError(error: unknown, code?: ErrorCode): boolean {
  if (!(error instanceof ErrorInfo) || error.category !== ErrorCategory.TVD_ERROR) return false;
  return code === undefined || error.code === code;
}
