import {
  type ByteStream,
  type EngineModule,
  type FontInfo,
  fileHandlers,
  type WorkerAnswerPayload,
  type WorkerHandlers,
  type WorkerPayload,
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

type FileEvent = keyof ReturnType<typeof fileHandlers>;

export function moduleOperations(module: EngineModule & WorkerMode): ModuleOperations {
  const local: Pick<WorkerHandlers, FileEvent> = fileHandlers(module, logger);
  /** The worker, when the work is its own. */
  const remote = () => (module.useWebWorker ? module.worker : undefined);
  const ask = async <Event extends FileEvent>(
    event: Event,
    payload: WorkerPayload<Event>,
    moved?: Transferable[],
  ): Promise<WorkerAnswerPayload<Event>> => {
    return remote()?.post(event, payload, moved) ?? local[event](payload);
  };

  const operations: ModuleOperations = {
    cwd: () => ask("cwd", undefined),
    chdir: (folder) => ask("chdir", folder),
    readFileContent: (path) => ask("readFile", path),
    storeFileContent: (stream, path) => ask("store_file_content", { path, stream }, [stream]),
    storeUnzipFileContent: (stream, papa) =>
      ask("store_unzip_file_content", { papa, stream }, [stream]),
    addFont: (font) => ask("add_font", font),
    setFonts: (fonts) => ask("set_fonts", fonts),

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
    const event = autoUnzip ? "store_file_content_auto_unzip" : "store_file_content";
    await ask(event, { path, stream }, [stream]);
    if (!fontId) return;
    const onFailure = (error: unknown) => logger.e("[addFont]", path, errorToString(error));
    operations.addFont({ fontId, fontPath: path }).catch(onFailure);
  });

  return operations;
}
