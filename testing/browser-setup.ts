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

async function startServers() {
  const mediaServer = await startMediaServer();
  // The port of the test page isn't known before its server starts.
  const client = new TestClient({ pageOrigins: ["http://localhost:*"] });
  await client.start();
  const { address, staticAddress } = client.service;
  const token = await client.signUp("tester@example.com");
  const projectId = await addSampleProject(client.service, "tester@example.com");
  return {
    mediaServer: mediaServer.address,
    webService: { address, staticAddress, token, projectId },
    close: () => Promise.all([mediaServer.close(), client.end()]),
  };
}

let servers: ReturnType<typeof startServers> | undefined;
let users = 0;

/** Runs before the tests of each browser, which share the servers. */
export default async function setup(project: TestProject) {
  users++;
  servers ??= startServers();
  const { mediaServer, webService, close } = await servers;
  project.provide("mediaServer", mediaServer);
  project.provide("webService", webService);
  return async () => {
    if (--users === 0) await close();
  };
}
