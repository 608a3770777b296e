/** What the page tells the window that hosts it. */

export const HostMessageErrorCode = {
  PROJECT_FETCH_ERROR: 101,
  RENDER_ERROR: 102,
  SAVE_ERROR: 105,
  EXPORT_ERROR: 201,
} as const;

interface HostMessageFields {
  code: (typeof HostMessageErrorCode)[keyof typeof HostMessageErrorCode];
  message: string;
}

/** Any window may host the page, so nothing secret goes into a message. */
export function postHostMessage(type: string, fields: HostMessageFields): void {
  window.parent.postMessage(JSON.stringify({ type, ...fields }), "*");
}
