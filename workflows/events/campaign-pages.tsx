import { PlaceholderPage } from "../placeholder-page.tsx";

export function CNY() {
  return <PlaceholderPage name="Spring Festival" />;
}

export function Valentine() {
  return <PlaceholderPage name="Valentine" />;
}
