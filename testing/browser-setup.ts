import type { TestProject } from "vitest/node";
import { TestClient } from "../platform/web-service/test-client.ts";
import { startMediaServer } from "./media-server.ts";
import { addSampleProject } from "./sample-project.ts";

declare module "vitest" {
  export interface ProvidedContext {
    mediaServer: string;
    /** A running web service, with the bearer token of an account on it and its sample project. */
    webService: { address: string; staticAddress: string; token: string; projectId: string };
  }
}

/** Runs once before all browser tests. */
export default async function setup(project: TestProject) {
  const server = await startMediaServer();
  project.provide("mediaServer", server.address);

  // The port of the test page isn't known before its server starts.
  const client = new TestClient({ pageOrigins: ["http://localhost:*"] });
  await client.start();
  const { address, staticAddress } = client.service;
  const token = await client.signUp("tester@example.com");
  const projectId = await addSampleProject(client.service, "tester@example.com");
  project.provide("webService", { address, staticAddress, token, projectId });

  return () => Promise.all([server.close(), client.end()]);
}
