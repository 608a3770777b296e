import { PlaceholderPage } from "../placeholder-page.tsx";

export function Tools() {
  return <PlaceholderPage name="Tools" />;
}
