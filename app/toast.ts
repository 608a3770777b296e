import type { ReactElement } from "react";
import { type ExternalToast, toast as show } from "sonner";

/** What a notice doesn't say itself, it would keep from the one that it replaces. */
const nothingKept = { description: undefined, duration: undefined, closeButton: undefined };

const above = (options?: ExternalToast): ExternalToast => ({
  position: "top-center",
  ...nothingKept,
  ...options,
});

/**
 * Notices of the editor and the creation pages, at the top of the window. A notice with the id of
 * a shown one replaces it.
 */
export const toast = {
  info: (text: string, options?: ExternalToast) => show.info(text, above(options)),
  success: (text: string, options?: ExternalToast) => show.success(text, above(options)),
  error: (text: string, options?: ExternalToast) => show.error(text, above(options)),
  custom: (draw: (id: string | number) => ReactElement, options?: ExternalToast) =>
    show.custom(draw, above(options)),
  /** All of them without an id. */
  dismiss: (id?: string | number) => show.dismiss(id),
};
