import {
  type ByteStream,
  type EngineModule,
  FileStore,
  type FontInfo,
} from "#editor-kernel/contract";
import type { LogLevel } from "#logging";
import { errorToString, logger } from "../util/log.ts";
import { type FetchObserver, FetchTaskManager } from "./downloads.ts";
import type { WorkerWithResponse } from "./worker-channel.ts";

/** Where the engine does its work. */
export interface WorkerMode {
  /** A second engine runs in a worker, and has the files and fonts. */
  useWebWorker: boolean;
  worker: WorkerWithResponse | undefined;
}

/** Files, fonts and downloads of the engine, wherever it runs. */
export interface ModuleOperations {
  cwd(): Promise<string>;
  chdir(folder: string): Promise<void>;
  readFileContent(path: string): Promise<string>;
  storeFileContent(stream: ByteStream, path: string): Promise<void>;
  /** Unpacks a ZIP archive into the folder. */
  storeUnzipFileContent(stream: ByteStream, folder: string): Promise<void>;
  /** Settles when texts can use the font; rejects for a file that is no font. */
  addFont(font: FontInfo): Promise<void>;
  /** Replaces the registered fonts by these. */
  setFonts(fonts: FontInfo[]): Promise<void>;
  setLogLevel(level: LogLevel): Promise<void>;
  setFetchToFSOptions(options: { concurrentTaskCount: number }): void;
  /**
   * Downloads a file into the engine's files and gives the download's id; the observer hears the rest.
   * ZIP archives are unpacked unless `autoUnzip` is false. With a font id the file is registered too.
   */
  fetchToFS(
    url: string,
    path: string,
    observer?: FetchObserver,
    autoUnzip?: boolean,
    fontId?: string,
  ): number;
}

export function moduleOperations(module: EngineModule & WorkerMode): ModuleOperations {
  const fs = module.FS;
  const files = new FileStore(fs, logger);
  /** The worker, when the work is its own. */
  const remote = () => (module.useWebWorker ? module.worker : undefined);

  const store = async (stream: ByteStream, path: string, autoUnzip: boolean) => {
    const worker = remote();
    if (worker) {
      const event = autoUnzip ? "store_file_content_auto_unzip" : "store_file_content";
      await worker.post(event, { path, stream }, [stream]);
    } else if (autoUnzip) await files.storeFileContentAutoUnzip(stream, path);
    else await files.storeFileContent(stream, path);
  };

  const operations: ModuleOperations = {
    cwd: async () => (await remote()?.post("cwd", undefined)) ?? fs.cwd(),

    async chdir(folder) {
      const worker = remote();
      if (worker) await worker.post("chdir", folder);
      else files.chdir(folder);
    },

    readFileContent: async (path) =>
      (await remote()?.post("readFile", path)) ?? files.readFileContent(path),

    storeFileContent: (stream, path) => store(stream, path, false),

    async storeUnzipFileContent(stream, folder) {
      const worker = remote();
      if (worker) await worker.post("store_unzip_file_content", { papa: folder, stream }, [stream]);
      else await files.storeUnzipFileContent(stream, folder);
    },

    async addFont(font) {
      const worker = remote();
      if (worker) await worker.post("add_font", font);
      else await module._AddFont(font);
    },

    async setFonts(fonts) {
      const worker = remote();
      if (worker) {
        await worker.post("set_fonts", fonts);
        return;
      }
      const vector = module.returnFontInfoVector();
      try {
        for (const font of fonts) vector.push_back(font);
        await module._SetFonts(vector);
      } finally {
        vector.delete();
      }
    },

    async setLogLevel(level) {
      logger.level = level;
      await remote()?.post("set_log_level", level);
    },

    setFetchToFSOptions: ({ concurrentTaskCount }) =>
      downloads.setConcurrentTaskCount(concurrentTaskCount),

    fetchToFS: (url, path, observer, autoUnzip, fontId) =>
      downloads.queueTask(url, path, observer, autoUnzip, fontId),
  };

  const downloads = new FetchTaskManager(async (stream, path, autoUnzip, fontId) => {
    await store(stream, path, autoUnzip);
    if (!fontId) return;
    const onFailure = (error: unknown) => logger.e("[addFont]", path, errorToString(error));
    operations.addFont({ fontId, fontPath: path }).catch(onFailure);
  });

  return operations;
}
