import { pageWindow } from "../../shared/page-window.ts";
import type { Fields } from "../../shared/records.ts";

/** A finished request, as the hooks have seen it. */
export interface FinishedRequest {
  /** As it was sent; a redirected one keeps it in the browser's timing. */
  address: string;
  /** In the time of the browser's entries. */
  begin: number;
  data: Fields;
}

/** A request in the browser's resource timing. */
export interface TimedRequest {
  address: string;
  begin: number;
  /** When it was seen, which for a long request is much later. */
  seen: number;
  data: Fields;
}

/** Milliseconds by which the begins of the two sights may differ. */
const ALLOWANCE = 50;
/** Some requests never get a timing, such as those of "blob:" addresses. */
const PATIENCE = 5000;

/** Brings the two sights of a request together, whichever comes first. */
export class ApiPairing {
  logList: FinishedRequest[] = [];
  perfList: TimedRequest[] = [];
  readonly #onPair: (request: FinishedRequest, timing?: TimedRequest) => void;

  /** @param onPair hears of each request once, without a timing when none has come in time */
  constructor(onPair: (request: FinishedRequest, timing?: TimedRequest) => void) {
    this.#onPair = onPair;
  }

  addRequest(request: FinishedRequest): void {
    const timing = findOwn(request, this.perfList);
    // A failed request leaves its timing behind.
    const oldest = performance.now() - PATIENCE;
    this.perfList = this.perfList.filter((other) => other !== timing && other.seen > oldest);
    if (timing) {
      this.#onPair(request, timing);
      return;
    }
    this.logList.push(request);
    pageWindow().setTimeout(() => {
      if (this.#take(request)) this.#onPair(request);
    }, PATIENCE);
  }

  addTiming(timing: TimedRequest): void {
    const request = findOwn(timing, this.logList);
    if (request && this.#take(request)) this.#onPair(request, timing);
    else this.perfList.push(timing);
  }

  #take(request: FinishedRequest): boolean {
    const isWaiting = this.logList.includes(request);
    this.logList = this.logList.filter((other) => other !== request);
    return isWaiting;
  }
}

/** The other sight of a request. The nearest, as calls of one address may run side by side. */
function findOwn<Sight extends FinishedRequest | TimedRequest>(
  { address, begin }: FinishedRequest | TimedRequest,
  others: readonly Sight[],
): Sight | undefined {
  const distance = (other: Sight) => Math.abs(other.begin - begin);
  return others
    .filter((other) => other.address === address && distance(other) <= ALLOWANCE)
    .sort((one, other) => distance(one) - distance(other))[0];
}

/** The browser's entries have no fragment. */
export const pairingAddress = (address: string) => address.replace(/#.*$/s, "");
