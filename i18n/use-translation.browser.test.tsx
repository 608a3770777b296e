import { act, type ReactNode, useEffect } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { getLocale, LOCALE_TAG } from "./locale.ts";
import { startTexts, switchLocale } from "./start.ts";
import { getQ18n, useTranslation } from "./use-translation.ts";

let root: Root;
let place: HTMLElement;
const render = (node: ReactNode) => act(async () => root.render(node));

beforeEach(() => {
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  place = document.body.appendChild(document.createElement("div"));
  root = createRoot(place);
});

afterEach(async () => {
  await act(async () => root.unmount());
  place.remove();
  // biome-ignore lint/suspicious/noDocumentCookie: as the page writes it.
  document.cookie = `${LOCALE_TAG}=; path=/; max-age=0`;
});

function Slogan() {
  const { t, rich } = useTranslation();
  return (
    <p title={t("Cancel")}>
      {rich("home.hero.slogan", { highlight: (content) => <b>{content}</b> })}
    </p>
  );
}

test("shows every text in another language at once, and in the next start", async () => {
  startTexts();
  await render(<Slogan />);
  expect(place.innerHTML).toBe('<p title="Cancel">Create <b>Viral</b> Videos Easily</p>');
  await act(async () => switchLocale("zh"));
  expect(place.innerHTML).toBe('<p title="取消">轻松创作<b>爆款</b>视频</p>');
  expect(getLocale()).toBe("zh");
  expect(startTexts().locale).toBe("zh");
});

function SwitchesWhileMounting() {
  const { t } = useTranslation();
  useEffect(() => getQ18n()?.changeLocale("pt-BR"), []);
  return t("Cancel");
}

test("misses no change between the first render and the mount", async () => {
  startTexts();
  await render(<SwitchesWhileMounting />);
  expect(place.textContent).toBe("Cancelar");
});

function Watches({ value, changed }: { value: number; changed(text: string): void }) {
  const { t } = useTranslation();
  useEffect(() => changed(t("Cancel")), [t, changed]);
  return value;
}

test("gives the same functions until the language changes", async () => {
  startTexts();
  const changed = vi.fn();
  await render(<Watches value={1} changed={changed} />);
  await render(<Watches value={2} changed={changed} />);
  await act(async () => switchLocale("zh"));
  expect(changed.mock.calls).toEqual([["Cancel"], ["取消"]]);
});
