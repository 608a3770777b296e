import { PlaceholderPage } from "../placeholder-page.tsx";

export function WaitList() {
  return <PlaceholderPage name="Wait list" />;
}
