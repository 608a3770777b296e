import { afterEach, expect, test, vi } from "vitest";

vi.mock("../settings.ts", () => ({
  LOG_COLLECTOR_URL: "https://collector.example/",
  SECRET_QUERY_NAMES: [],
}));

const { Sondrel } = await import("#telemetry");
const { initReporter, reporter } = await import("./reporter.ts");

afterEach(() => vi.restoreAllMocks());

test("events carry the user that was known when they happened", () => {
  const collect = vi.spyOn(Sondrel.prototype, "collect");
  reporter.onEnterLumoraApp(); // Before anything has started the reporter.
  const [logger] = collect.mock.contexts;
  if (!(logger instanceof Sondrel)) throw new Error("Nothing was reported");

  const sent: unknown[] = [];
  vi.spyOn(logger.logger, "sendPackage").mockImplementation(({ data }) => void sent.push(data));
  initReporter();
  reporter.updateUserId("ada@example.com");
  reporter.onEventClick("CNY_GENERATE", "CNY_PAGE", { prompt: "A dragon" });
  initReporter();
  reporter.onSmartClipCardClick();
  logger.flush();

  expect(sent).toMatchObject([
    {
      common: {
        identity_package: { user_id: "ada@example.com" },
        app_package: { product_name: "lumora" },
      },
      logs: [
        { event_package: { show_event: { element_package: { action: "LUMORA_APP" } } } },
        {
          event_package: {
            task_event: {
              element_package: {
                action: "CNY_GENERATE",
                params: '{"page":"CNY_PAGE","prompt":"A dragon"}',
              },
            },
          },
        },
      ],
    },
    {
      logs: [{ event_package: { task_event: { element_package: { action: "SMART_CLIP_CARD" } } } }],
    },
  ]);
  expect(sent[1]).not.toHaveProperty("common.identity_package.user_id");
});

test("a failure to report stays with the reporter", () => {
  initReporter(); // The start has warnings of its own.
  vi.spyOn(Sondrel.prototype, "collect").mockImplementation(() => {
    throw new Error("broken");
  });
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  reporter.onApiError(new Error("refused"));
  expect(warn).toHaveBeenCalledOnce();
});
