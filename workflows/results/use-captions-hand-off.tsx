import type { ReactNode } from "react";
import type { ClipResult } from "#app/contract";

export interface CaptionsHandOff {
  /** The clip that is being prepared. One at a time. */
  editLoadingResult: ClipResult | undefined;
  /** Makes a project of the clip and captions it; the editor opens in a new window. */
  onEdit: (clip: ClipResult) => void;
  /** Follows the captions job; to be placed anywhere in the page. */
  dialog: ReactNode;
}

export function useCaptionsHandOff(): CaptionsHandOff {
  return { editLoadingResult: undefined, onEdit() {}, dialog: null };
}
