import type { EngineLoaderOptions } from "#editor-kernel/contract";
import { logger } from "../util/log.ts";
import {
  BLOCKMERE_WASM_CDN_URL,
  BLOCKMERE_WASM_NAME,
  WORKER_BUNDLE_CDN_URL,
  WORKER_BUNDLE_NAME,
} from "../vocabulary/engine-files.ts";
import { logEngineOutput } from "./engine-output.ts";
import { getEngineSource } from "./engine-source.ts";

/** How the engine starts; also what its loader gets. */
export class BlockmereInitOptionDefault implements EngineLoaderOptions {
  useWebWorker = false;
  digests: Readonly<Record<string, string>> = {};
  private prefix = "/";
  private mapping: Record<string, string> = {};

  constructor(pathPrefix?: string, pathMapping?: Record<string, string>) {
    this.pathPrefix = pathPrefix;
    this.pathMapping = pathMapping ?? {};
  }

  /** Stands before every file name without a location of its own. */
  get pathPrefix(): string {
    return this.prefix;
  }

  /** Ignores what is no text. */
  set pathPrefix(prefix: unknown) {
    if (typeof prefix === "string") this.prefix = prefix;
  }

  /** Locations by file name. */
  get pathMapping(): Record<string, string> {
    return this.mapping;
  }

  /** Ignores what is no record. The engine's own files always have a location. */
  set pathMapping(mapping: unknown) {
    if (typeof mapping !== "object" || mapping === null) return;
    this.mapping = { ...mapping };
    const { locations = {} } = getEngineSource() ?? {};
    const makerLocations = {
      [BLOCKMERE_WASM_NAME]: BLOCKMERE_WASM_CDN_URL,
      [WORKER_BUNDLE_NAME]: WORKER_BUNDLE_CDN_URL,
    };
    for (const [name, locate] of Object.entries(makerLocations)) {
      if (this.mapping[name]) continue;
      const location = locations[name] ?? locate();
      this.mapping[name] = location;
      logger.i("[BlockmereInitOption]", `default location of ${name}: ${location}`);
    }
  }

  locateFile(name: string): string {
    const location = Object.hasOwn(this.mapping, name) ? (this.mapping[name] ?? name) : name;
    return URL.canParse(location) ? location : this.prefix + location;
  }

  print(text: string): void {
    logEngineOutput(text, "i");
  }

  printErr(text: string): void {
    logEngineOutput(text, "e");
  }
}
