/** What a key press can ask for; the components that can do it say so by `useShortcut`. */
export const SHORTCUT_ACTIONS = {
  SKIP_BACK: "skip-back",
  SKIP_FORWARD: "skip-forward",
  PLAY_PAUSE: "play-pause",
  TIMELINE_ZOOM_OUT: "timeline-zoom-out",
  TIMELINE_ZOOM_IN: "timeline-zoom-in",
  TIMELINE_START: "timeline-start",
  TIMELINE_END: "timeline-end",
  TIMELINE_FIT: "timeline-fit",
  DELETE_CLIP: "delete-clip",
  SPLIT_CLIP: "split-clip",
  NEXT_CLIP: "next-clip",
  PREV_CLIP: "prev-clip",
  EDIT_TEXT: "edit-text",
  SAVE_PROJECT: "save-project",
  UNDO: "undo",
  REDO: "redo",
} as const;
export type ShortcutAction = (typeof SHORTCUT_ACTIONS)[keyof typeof SHORTCUT_ACTIONS];
