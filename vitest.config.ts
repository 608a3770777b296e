import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig, type Plugin } from "vitest/config";
import { textPack } from "./i18n/text-pack-plugin.ts";
import { chromiumArguments, chromiumSandbox, findChromium } from "./platform/web-view/chromium.mjs";
import { bundleWorkers } from "./scripts/bundle-workers.ts";
import { RetriedTests } from "./testing/retried-tests.ts";
import { isolationHeaders } from "./vite.config.ts";

const notSources = ["**/node_modules/**", "dist/**", ".cache/**", ".data/**"];

/** Else the pages under test would report to the service that a developer has running. */
const env = { VITE_LOG_COLLECTOR_URL: "" };

/** These tests wait for the work of the service, which at low priority gets no turn beside them. */
const fullPriority = { LUMORA_FULL_PRIORITY: "true" };

/** For a machine that is busy with other work; a test that passes takes no longer by it. */
const patience = {
  testTimeout: 180_000,
  hookTimeout: 180_000,
  expect: { poll: { timeout: 60_000 } },
  // Films stutter there, and keys come late. The run tells of each test that needs it.
  retry: 2,
  // Before each try, which counts its calls afresh.
  clearMocks: true,
};

/** Else each test file asks the server anew for hundreds of modules. While tests are watched, they change. */
const keepModules = { "Cache-Control": "private,max-age=3600" };
const isSingleRun = process.argv.includes("run");

/** What plays films mostly waits for them, so there are two instances of the browser for it. */
const playerFilms = ["player/kernel/**/*.browser.test.{ts,tsx}"];
const otherFilms = ["{editor-kernel,player/!(kernel),editor/preview}/**/*.browser.test.{ts,tsx}"];

/** Files that play no films share a page: loading all modules again takes longer than most of them. */
const sharePages: Plugin = {
  name: "share-pages",
  // An instance of a browser can't be given this setting by itself.
  configureVitest({ project }) {
    project.config.browser.isolate = project.name !== "pages";
  },
};

/** A source map is larger than its module. The runner has them all; only who debugs needs them in the page. */
const keepMaps: Plugin = {
  name: "keep-maps",
  configureServer({ environments: { client } }) {
    const transform = client.transformRequest.bind(client);
    client.transformRequest = async (...request) => {
      const result = await transform(...request);
      return result && { ...result, map: { mappings: "" } };
    };
  },
};

export default defineConfig({
  test: {
    silent: "passed-only",
    reporters: ["default", new RetriedTests()],
    // Else a busy machine fails whole files. The runner reads it here alone.
    browser: { connectTimeout: 600_000 },
    // A line that is printed while its test file closes is no fault of the code.
    onUnhandledError: ({ message }) => !message.includes('while "onUserConsoleLog" was pending'),
    projects: [
      {
        plugins: [textPack()],
        test: {
          name: "unit",
          env: { ...env, ...fullPriority },
          include: ["**/*.test.{ts,tsx}"],
          exclude: [...notSources, "**/*.browser.test.{ts,tsx}", "tests/**"],
          setupFiles: "testing/fresh-start.ts",
          isolate: false,
          ...patience,
          // Nothing stutters here, and tests share a service: one that fails would find its own traces.
          retry: 0,
          sequence: { groupOrder: 0 },
        },
      },
      {
        plugins: [
          react(),
          tailwindcss(),
          textPack(),
          bundleWorkers(),
          sharePages,
          isSingleRun && keepMaps,
        ],
        server: { headers: { ...isolationHeaders, ...(isSingleRun && keepModules) } },
        // Found up front: one met in the middle of a run would reload the page under its tests.
        optimizeDeps: { entries: ["**/*.browser.test.{ts,tsx}", "app/start/main.tsx"] },
        test: {
          name: "browser",
          env,
          // What the tests for Node import can't be prepared for a browser.
          include: ["**/*.browser.test.{ts,tsx}"],
          exclude: notSources,
          globalSetup: "testing/browser-setup.ts",
          setupFiles: "testing/fresh-page.ts",
          ...patience,
          // Else the next try of a test would find the mocks of the one that failed.
          restoreMocks: true,
          // For each instance. With more pages at once they hold each other up.
          maxWorkers: "40%",
          // After the others: films that play in real time need a machine with time to spare.
          sequence: { groupOrder: 2 },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              // Else a click on what never comes ends with its test, and says nothing.
              actionTimeout: 60_000,
              launchOptions: {
                executablePath: findChromium(),
                args: chromiumArguments,
                chromiumSandbox,
              },
            }),
            instances: [
              {
                browser: "chromium",
                name: "pages",
                include: ["**/*.browser.test.{ts,tsx}"],
                exclude: [...notSources, ...playerFilms, ...otherFilms],
              },
              { browser: "chromium", name: "player", include: playerFilms },
              { browser: "chromium", name: "films", include: otherFilms },
            ],
          },
        },
      },
      {
        // Drives the built application; `npm test` builds it first.
        test: {
          name: "application",
          env: fullPriority,
          include: ["tests/**/*.test.ts"],
          exclude: notSources,
          ...patience,
          // Each try opens the application anew, and waits a minute for what never comes.
          retry: 1,
          // Each process loads the service and the driver once. Their applications keep the other cores busy.
          isolate: false,
          maxWorkers: "50%",
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
