import { test as oneByOne, vi } from "vitest";

vi.setConfig({ maxConcurrency: 40 });

/** For tests that read films. They run at the same time, and so one program reads for many of them. */
export const test = oneByOne.concurrent;
