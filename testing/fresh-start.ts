// A process runs many test files, one after the other: starting one for each would take twice the time.
// This gives each file modules and globals of its own; only the settings of packages pass from one to the next.
import { vi } from "vitest";

vi.resetModules();
vi.restoreAllMocks();
vi.unstubAllGlobals();
vi.unstubAllEnvs();
vi.useRealTimers();
