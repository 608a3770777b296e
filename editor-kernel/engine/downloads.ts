import type { ByteStream } from "#editor-kernel/contract";
import { errorToString, logger } from "../util/log.ts";
import { ErrorCategory, ErrorCode, ErrorInfo } from "../vocabulary/errors.ts";

type Notice = (taskId: number, url: string, path: string) => void;

/** Hears how one download goes. */
export interface FetchObserver {
  onNetworkStart?: Notice;
  /** The answer has come and its bytes are being stored. */
  onFSSaveStart?: Notice;
  onSuccess?: Notice;
  onError?: (taskId: number, url: string, path: string, error: ErrorInfo) => void;
}

interface FetchTask {
  taskId: number;
  url: string;
  /** Where the file goes in the engine's file system. */
  path: string;
  autoUnzip: boolean;
  observer: FetchObserver;
  fontId: string | undefined;
}

/** Stores the bytes of a download; a font id asks for the file to be registered as that font. */
type FetchWriter = (
  stream: ByteStream,
  path: string,
  autoUnzip: boolean,
  fontId: string | undefined,
) => Promise<void>;

/** Downloads files into the engine's file system, a few at a time and in the order queued. */
export class FetchTaskManager {
  static readonly kInvalidTaskID = -1;

  private lastTaskId = 0;
  private concurrentTaskCount = 5;
  private runningCount = 0;
  private readonly pending: FetchTask[] = [];

  constructor(private readonly write: FetchWriter) {}

  setConcurrentTaskCount(count: number): void {
    this.concurrentTaskCount = count;
    this.dispatch();
  }

  /** Never fails: what goes wrong is told to the observer. */
  queueTask(
    url: string,
    path: string,
    observer: FetchObserver = {},
    autoUnzip = true,
    fontId?: string,
  ): number {
    const taskId = ++this.lastTaskId;
    logger.i("[FetchTaskManager][queueTask]", { taskId, url, path, autoUnzip, fontId });
    this.pending.push({ taskId, url, path, autoUnzip, observer, fontId });
    this.dispatch();
    return taskId;
  }

  private dispatch(): void {
    while (this.runningCount < this.concurrentTaskCount) {
      const task = this.pending.shift();
      if (!task) return;
      this.runningCount++;
      void this.run(task).finally(() => {
        this.runningCount--;
        this.dispatch();
      });
    }
  }

  private async run(task: FetchTask): Promise<void> {
    const { taskId, url, path, observer } = task;
    const tell = (notice: Notice | undefined) =>
      guard(() => notice?.call(observer, taskId, url, path));
    try {
      tell(observer.onNetworkStart);
      const stream = await download(url);
      tell(observer.onFSSaveStart);
      await this.save(task, stream);
      tell(observer.onSuccess);
    } catch (error) {
      const info = error instanceof ErrorInfo ? error : new ErrorInfo(errorToString(error));
      guard(() => observer.onError?.(taskId, url, path, info));
    }
  }

  private async save({ path, autoUnzip, fontId }: FetchTask, stream: ByteStream): Promise<void> {
    try {
      await this.write(stream, path, autoUnzip, fontId);
    } catch (error) {
      const info = new ErrorInfo(`write fs error path:${path} error: ${errorToString(error)}`);
      info.category = ErrorCategory.FS_ERROR;
      info.code = ErrorCode.FS_FILE_WRITE_ERROR_CODE;
      throw info;
    }
  }
}

async function download(url: string): Promise<ByteStream> {
  let answer: Response;
  try {
    answer = await fetch(url, { mode: "cors" });
  } catch (error) {
    throw networkError(`fetch ${url} failed error: ${errorToString(error)}`);
  }
  if (!answer.ok) {
    await answer.body?.cancel();
    throw networkError(`fetch ${url} failed`, answer.status);
  }
  return answer.body ?? new Blob().stream();
}

function networkError(message: string, status?: number): ErrorInfo {
  const info = new ErrorInfo(message);
  info.category = ErrorCategory.NETWORK_ERROR;
  info.code = ErrorCode.NETWORK_REQUEST_COMMON_ERROR_CODE;
  if (status !== undefined) info.subCode = status;
  return info;
}

/** A fault in an observer must not count as one of the download. */
function guard(notify: () => void): void {
  try {
    notify();
  } catch (error) {
    logger.e("[FetchTaskManager]", "an observer failed", errorToString(error));
  }
}
