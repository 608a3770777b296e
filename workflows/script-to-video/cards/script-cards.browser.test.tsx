import { beforeAll, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { show } from "#ui/testing";
import { ScriptCards } from "./script-cards.tsx";

// Wide enough for each sentence to stand on one line.
beforeAll(() => page.viewport(1600, 800));

const onScriptChange = vi.fn<(text: string, index: number) => void>();
const onSelectedIndexChange = vi.fn();

function showCards(script: string, maxScriptLength?: number) {
  const written = { script, video_title: "", language_code: "en", description: "" };
  show(
    <ScriptCards
      scripts={Array(4).fill({ ...written, content_understand_id: "" })}
      maxScriptLength={maxScriptLength}
      onScriptChange={onScriptChange}
      onSelectedIndexChange={onSelectedIndexChange}
    />,
  );
  return page.getByRole("textbox", { name: "Script 2" });
}
const reported = () => onScriptChange.mock.lastCall;

test("sentences stay apart whatever is typed, and Enter breaks the line", async () => {
  const box = showCards("Open the lid. Press the button.");
  expect([...box.element().children].map(({ textContent }) => textContent)).toEqual([
    "Open the lid. ",
    "Press the button.",
  ]);
  await userEvent.click(box.getByText("Open the lid."));
  await userEvent.keyboard("{Home}Now: ");
  expect(reported()).toEqual(["Now: Open the lid. Press the button.", 1]);
  await userEvent.keyboard("{End}{Enter}Wait!");
  expect(reported()?.[0]).toMatch(/^Now: Open the lid. ?\n+Wait!\s*Press the button.$/);
  await userEvent.click(box.getByText("Press the button."));
  await userEvent.keyboard("{Home}{Backspace}");
  expect(reported()?.[0]).toMatch(/Wait!\s*Press the button.$/);
});

test("a pasted text is plain, and cut at the limit between two characters", async () => {
  const box = showCards("Old text.", 20);
  await userEvent.click(box);
  await userEvent.keyboard("{Control>}a{/Control}");
  document.execCommand("insertHTML", false, `<b>${"n".repeat(19)}😀</b> and more`);
  expect(reported()).toEqual(["n".repeat(19), 1]);
  await userEvent.keyboard("!?");
  expect(reported()).toEqual([`${"n".repeat(19)}!`, 1]);
  expect(box.element().textContent).toBe(`${"n".repeat(19)}!`);
});

test("a card that is selected again comes last", async () => {
  showCards("Text.");
  const second = page.getByRole("checkbox", { name: "Script 2" });
  await userEvent.click(second);
  expect(onSelectedIndexChange).toHaveBeenLastCalledWith([0, 2, 3]);
  await userEvent.click(second);
  expect(onSelectedIndexChange).toHaveBeenLastCalledWith([0, 2, 3, 1]);
});
