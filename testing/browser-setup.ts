import type { TestProject } from "vitest/node";
import { startMediaServer } from "./media-server.ts";

declare module "vitest" {
  export interface ProvidedContext {
    mediaServer: string;
  }
}

/** Runs once before all browser tests. */
export default async function setup(project: TestProject) {
  const server = await startMediaServer();
  project.provide("mediaServer", server.address);
  return () => server.close();
}
