/** The side panel of background music. */
export function MusicPanel() {
  return <div className="size-full" />;
}
