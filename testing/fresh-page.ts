// Test files share a page, so that its modules are loaded once. Runs before each of them.
import { toast } from "sonner";
import { afterAll, inject, vi } from "vitest";

// Read by the modules when they are loaded, which any file may do first.
vi.stubEnv("VITE_SERVICE_URL", inject("webService").address);

// The browser notes no more than 250 files that were loaded.
performance.clearResourceTimings();

afterAll(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  toast.dismiss();
  document.documentElement.removeAttribute("class");
});
