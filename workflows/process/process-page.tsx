import { PlaceholderPage } from "../placeholder-page.tsx";

export function Process() {
  return <PlaceholderPage name="Process" />;
}
