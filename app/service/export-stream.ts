import { EventSourceParserStream } from "eventsource-parser/stream";
import {
  type ExportParameters,
  type ExportTaskMessage,
  fillPath,
  operations,
  TaskStatus,
} from "#app/contract";
import { fetchService } from "./client.ts";

/**
 * Starts an export and reports its messages for as long as it takes. A lost stream is not opened
 * again, because that would start a second export.
 */
export async function exportProjectSSE(
  projectId: string,
  onMessage: (event: { data: ExportTaskMessage }) => void,
  onError: (error: unknown) => void,
  parameters: ExportParameters,
): Promise<void> {
  try {
    const { method, path } = operations.exportProjectSSE;
    const { body } = await fetchService(method, fillPath(path, { projectId }), parameters);
    const events = body
      ?.pipeThrough(new TextDecoderStream())
      .pipeThrough(new EventSourceParserStream());
    for await (const event of events ?? []) {
      const data: ExportTaskMessage = JSON.parse(event.data);
      onMessage({ data });
      if (data.status === TaskStatus.COMPLETE || data.status === TaskStatus.ERROR) return;
    }
    throw new Error("The service stopped reporting before the export ended");
  } catch (error) {
    onError(error);
  }
}
