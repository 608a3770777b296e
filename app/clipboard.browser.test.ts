/*
 * Takes `copyTextMobile` down its fallback path, with a copy command that first accepts and then
 * refuses.
 */
import { expect, test, vi } from "vitest";
import { copyTextMobile } from "./clipboard.ts";

test("without a reliable clipboard the copy command is used, and its refusal told", async () => {
  vi.stubGlobal("isSecureContext", false);
  let selected = "";
  const command = vi.spyOn(document, "execCommand").mockImplementation(() => {
    // Read during the command, because the textarea is removed before the promise settles.
    const area = document.activeElement;
    if (area instanceof HTMLTextAreaElement) {
      selected = area.value.slice(area.selectionStart, area.selectionEnd);
    }
    return true;
  });
  await copyTextMobile("https://a.example/?b=1");
  expect(selected).toBe("https://a.example/?b=1");

  command.mockReturnValue(false);
  await expect(copyTextMobile("text")).rejects.toThrow();
  // The textarea goes even when copying throws.
  expect(document.querySelector("textarea")).toBeNull();
});
