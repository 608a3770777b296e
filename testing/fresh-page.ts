// Test files share a page, so that its modules are loaded once. Runs before each of them.
import { toast } from "sonner";
import { afterAll, afterEach, inject, vi } from "vitest";

// Read by the modules when they are loaded, which any file may do first.
vi.stubEnv("VITE_SERVICE_URL", inject("webService").address);

// The browser notes no more than 250 files that were loaded.
performance.clearResourceTimings();

// Else the next try of a test would find its notices there already.
afterEach(() => void toast.dismiss());

afterAll(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  document.documentElement.removeAttribute("class");
});
