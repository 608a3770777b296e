import type { EngineModule } from "#editor-kernel/contract";
import type { MediaStorage } from "../media/media-cache-item.ts";
import { ErrorCategory, ErrorCode, ErrorInfo } from "../vocabulary/errors.ts";
import type { WorkerWithResponse } from "./worker-channel.ts";

/** Reads media from the engine's files on this thread. */
export class UIMediaStorage implements MediaStorage {
  constructor(private readonly module: EngineModule) {}

  async getFileBlob(path: string): Promise<Blob> {
    return new Blob([this.module.FS.readFile(path)]);
  }
}

/** Reads media from the files of the engine's worker. */
export class WorkerMediaStorage implements MediaStorage {
  constructor(private readonly worker: WorkerWithResponse) {}

  async getFileBlob(path: string): Promise<Blob> {
    const bytes = await this.worker.post("readFileBlob", path);
    if (bytes.length > 0) return new Blob([bytes]);
    throw Object.assign(new ErrorInfo(`${path} not found`), {
      category: ErrorCategory.FS_ERROR,
      code: ErrorCode.FS_FILE_READ_ERROR_CODE,
    });
  }
}
