import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { textPack } from "./i18n/text-pack-plugin.ts";
import { bundleWorkers } from "./scripts/bundle-workers.ts";
import { licenceNotices, NOTICES_FILE } from "./scripts/licence-notices.ts";
import { serveHomePage } from "./scripts/serve-home-page.ts";
import { serveTestMedia } from "./testing/serve-test-media.ts";

/** Together they isolate the page, which shared memory and exact timers need. */
export const isolationHeaders = {
  "Cross-Origin-Opener-Policy": "same-origin",
  "Cross-Origin-Embedder-Policy": "require-corp",
};

/** A browser finds the public website beside the application; on this machine the web service has it. */
const website = process.env.VITE_WEBSITE_URL ?? "http://localhost:7300";

export default defineConfig({
  // A page address may lie deep below the base path, so page files are addressed from it.
  base: "/dashboard/",
  plugins: [
    react(),
    tailwindcss(),
    textPack(),
    bundleWorkers(),
    licenceNotices(),
    serveHomePage(),
    serveTestMedia(),
  ],
  // Shown with the version by packages that print one.
  define: { "import.meta.env.VITE_BUILD_TIME": JSON.stringify(new Date().toISOString()) },
  server: {
    port: 3000,
    strictPort: true,
    headers: isolationHeaders,
    proxy: { "/docs/": website, "/result/": website },
  },
  preview: { port: 3000, headers: isolationHeaders },
  worker: { format: "es" },
  build: {
    outDir: "dist/page",
    emptyOutDir: true,
    target: "chrome120",
    // In kilobytes before compression, which leaves about a third.
    chunkSizeWarningLimit: 1000,
    license: { fileName: NOTICES_FILE },
  },
});
