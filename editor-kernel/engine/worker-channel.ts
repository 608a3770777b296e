import type { WorkerAnswerPayload, WorkerEvent, WorkerPayload } from "#editor-kernel/contract";

/** Sends requests to the engine's worker and finds the answer of each. */
export class WorkerWithResponse {
  /** What waits for an answer, by the answer's event and user data. */
  private readonly waiting = new Map<string, (answer: MessageEvent["data"]) => void>();
  private lastUserData = 0;

  constructor(private readonly worker: Worker) {
    worker.onmessage = ({ data }) => {
      const key = keyOf(data.event, data.userData);
      this.waiting.get(key)?.(data);
      this.waiting.delete(key);
    };
  }

  post<Event extends WorkerEvent>(
    event: Event,
    payload: WorkerPayload<Event>,
    transfer: Transferable[] = [],
  ): Promise<WorkerAnswerPayload<Event>> {
    return this.postWithUserData(event, ++this.lastUserData, payload, transfer);
  }

  /** Requests of one event that wait together need different user data. */
  postWithUserData<Event extends WorkerEvent>(
    event: Event,
    userData: number,
    payload: WorkerPayload<Event>,
    transfer: Transferable[] = [],
  ): Promise<WorkerAnswerPayload<Event>> {
    return new Promise((resolve, reject) => {
      const key = keyOf(`${event}-resp`, userData);
      this.waiting.set(key, (answer) => {
        if (answer.error === undefined) resolve(answer.payload);
        else reject(answer.error);
      });
      try {
        this.worker.postMessage({ event, payload, userData }, transfer);
      } catch (error) {
        this.waiting.delete(key);
        reject(error);
      }
    });
  }
}

function keyOf(event: string, userData: number | undefined): string {
  return `${event}${userData ?? ""}`;
}
