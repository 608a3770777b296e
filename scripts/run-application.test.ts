import { setTimeout as pause } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { runApplication } from "./run-application.ts";

const events: string[] = [];

vi.mock("./write-text-packs.ts", () => ({}));
vi.mock("vite", () => ({}));
vi.mock("./build-page.ts", () => ({ buildPage: async () => {} }));
vi.mock("#platform/web-view", () => ({}));
vi.mock("#platform/web-service", () => ({
  async startWebService() {
    const close = async () => {
      await pause(20);
      events.push("service closed");
    };
    return { close };
  },
}));
vi.mock("#shell", () => ({
  async startShell() {
    let closeWindows = async () => {};
    const ended = new Promise<void>((resolve) => {
      closeWindows = async () => resolve();
    });
    return { ended, closeWindows };
  },
}));

test("a signal ends the process only when the service has closed too", async () => {
  events.length = 0;
  vi.stubEnv("DISPLAY", ":0");
  vi.spyOn(console, "log").mockImplementation(() => {});
  const host: { exit(code: number): void } = process;
  vi.spyOn(host, "exit").mockImplementation((code) => void events.push(`exit ${code}`));
  await runApplication();
  process.emit("SIGHUP");
  // Nobody would hear a second one, and the process would end at once.
  expect(process.emit("SIGHUP")).toBe(true);
  await expect.poll(() => events).toEqual(["service closed", "exit 0"]);
});
