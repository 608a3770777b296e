/** The side panel for the look of the captions. */
export function StylePanel() {
  return <div className="size-full" />;
}
