import { PlaceholderPage } from "../placeholder-page.tsx";

export function Home() {
  return <PlaceholderPage name="Home" />;
}
