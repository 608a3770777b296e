/** The side panel of ready-made texts. */
export function TextPanel() {
  return <div className="size-full" />;
}
