import { withoutQuery } from "../../shared/address.ts";
import { pageWindow } from "../../shared/page-window.ts";
import type { Fields } from "../../shared/records.ts";

/** A finished request, as the hooks have seen it. */
export interface FinishedRequest {
  /** As it was sent; a redirected one keeps it in the browser's timing. */
  address: string;
  /** In the time of the browser's entries. */
  begin: number;
  end: number;
  data: Fields;
}

/** A request in the browser's resource timing. */
export interface TimedRequest {
  address: string;
  begin: number;
  data: Fields;
}

/** Milliseconds by which the two sights of a request may differ. */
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
    const isOwn = (timing: TimedRequest) => isSame(request, timing);
    const timing = this.perfList.find(isOwn);
    // A failed request leaves its timing behind, which must not go to the next one.
    this.perfList = this.perfList.filter(
      (other) =>
        other !== timing &&
        (other.address !== request.address || other.begin > request.begin) &&
        other.begin > performance.now() - PATIENCE,
    );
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
    const request = this.logList.find((request) => isSame(request, timing));
    if (request && this.#take(request)) this.#onPair(request, timing);
    else this.perfList.push(timing);
  }

  #take(request: FinishedRequest): boolean {
    const isWaiting = this.logList.includes(request);
    this.logList = this.logList.filter((other) => other !== request);
    return isWaiting;
  }
}

const isSame = (request: FinishedRequest, timing: TimedRequest) =>
  request.address === timing.address &&
  timing.begin >= request.begin - ALLOWANCE &&
  timing.begin <= request.end + ALLOWANCE;

export const pairingAddress = (address: string) => withoutQuery(address).replace(/#.*$/, "");
