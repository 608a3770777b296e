import { expect, test, vi } from "vitest";
import { openWindowOrWarn } from "./open-window.ts";
import { toast } from "./toast.ts";

test("a blocked window is told, except where the system's browser has it", () => {
  const warn = vi.spyOn(toast, "error").mockReturnValue("");
  vi.spyOn(window, "open").mockReturnValue(null);
  const msg = "Your browser has blocked the popup.";
  expect(openWindowOrWarn("/editor/42", { msg })).toBe(false);
  expect(openWindowOrWarn("/editor/42", { msg, showToast: false })).toBe(false);
  expect(warn.mock.calls).toEqual([[msg]]);

  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("LumoraDesktop");
  expect(openWindowOrWarn("https://example.com", { msg })).toBe(true);
  vi.restoreAllMocks();
});
