import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { textPack } from "./i18n/text-pack-plugin.ts";
import { chromiumArguments, chromiumSandbox, findChromium } from "./platform/web-view/chromium.mjs";
import { isolationHeaders } from "./vite.config.ts";

const notSources = ["**/node_modules/**", "dist/**", ".cache/**", ".data/**"];

/** For a machine that is busy with other work; a test that passes takes no longer by it. */
const patience = {
  testTimeout: 60_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: 10_000 } },
};

/** Films that play in real time may stutter on a shared machine; at a desk such a failure shows. */
const retry = process.env.CI ? 2 : 0;

export default defineConfig({
  test: {
    silent: "passed-only",
    // A line that is printed while its test file closes is no fault of the code.
    onUnhandledError: ({ message }) => !message.includes('while "onUserConsoleLog" was pending'),
    projects: [
      {
        plugins: [textPack()],
        test: {
          name: "unit",
          include: ["**/*.test.{ts,tsx}"],
          exclude: [...notSources, "**/*.browser.test.{ts,tsx}", "tests/**"],
          ...patience,
          sequence: { groupOrder: 0 },
        },
      },
      {
        plugins: [react(), tailwindcss(), textPack()],
        server: { headers: isolationHeaders },
        // Named up front: one found in the middle of a run would reload the page under its tests.
        optimizeDeps: {
          include: [
            "@aws-sdk/client-s3",
            "@noble/ciphers/aes.js",
            "@react-oauth/google",
            "@tanstack/react-query",
            "class-variance-authority",
            "clsx",
            "embla-carousel-react",
            "eventemitter3",
            "events",
            "eventsource-parser",
            "eventsource-parser/stream",
            "fflate",
            "immer",
            "jotai",
            "jotai-immer",
            "js-md5",
            "lucide-react",
            "motion/react",
            "protobufjs/minimal.js",
            "radix-ui",
            "react",
            "react-dom",
            "react-dom/client",
            "react-router",
            "react/jsx-dev-runtime",
            "react/jsx-runtime",
            "sonner",
            "tailwind-merge",
            "xstate",
          ],
        },
        test: {
          name: "browser",
          include: ["**/*.browser.test.{ts,tsx}"],
          exclude: notSources,
          globalSetup: "testing/browser-setup.ts",
          ...patience,
          retry,
          // After the others: films that play in real time need a machine with time to spare.
          sequence: { groupOrder: 2 },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: {
                executablePath: findChromium(),
                args: chromiumArguments,
                chromiumSandbox,
              },
            }),
            instances: [{ browser: "chromium" }],
          },
        },
      },
      {
        // Drives the built application; `npm test` builds it first.
        test: {
          name: "application",
          include: ["tests/**/*.test.ts"],
          exclude: notSources,
          ...patience,
          retry,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
