import { expect, test, vi } from "vitest";
import { Sondrel } from "#telemetry";
import { initReporter, reporter } from "./reporter.ts";

test("events carry the user that was known when they happened", () => {
  const collect = vi.spyOn(Sondrel.prototype, "collect");
  reporter.onEnterLumoraApp(); // Before anything has started the reporter.
  initReporter();
  reporter.updateUserId("ada@example.com");
  initReporter();
  reporter.onEventClick("CNY_GENERATE", "CNY_PAGE", { prompt: "A dragon" });

  const [logger] = collect.mock.contexts;
  if (!(logger instanceof Sondrel)) throw new Error("Nothing was reported");
  expect(logger.events).toMatchObject([
    { type: "SHOW", action: "LUMORA_APP", common: { product_name: "lumora" } },
    {
      type: "CLICK",
      action: "CNY_GENERATE",
      params: { page: "CNY_PAGE", prompt: "A dragon" },
      common: { user_id: "ada@example.com" },
    },
  ]);
  expect(logger.events[0]?.common).not.toHaveProperty("user_id");
});

test("a failure to report stays with the reporter", () => {
  vi.spyOn(Sondrel.prototype, "collect").mockImplementation(() => {
    throw new Error("broken");
  });
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  reporter.onApiError(new Error("refused"));
  expect(warn).toHaveBeenCalledOnce();
});
