import { PlaceholderPage } from "../placeholder-page.tsx";

export function HomeAssets() {
  return <PlaceholderPage name="Assets" />;
}
