/** Found material for a word of the transcript, beside the side panel; nothing while it is closed. */
export function MaterialPanel() {
  return null;
}
