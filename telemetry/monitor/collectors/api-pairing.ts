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
    const timing = takeItem(request, this.perfList);
    // A failed request leaves its timing behind.
    const oldest = performance.now() - PATIENCE;
    this.perfList = this.perfList.filter(({ seen }) => seen > oldest);
    if (timing) {
      this.#onPair(request, timing);
      return;
    }
    this.logList.push(request);
    pageWindow().setTimeout(() => {
      if (!this.logList.includes(request)) return;
      this.logList = this.logList.filter((other) => other !== request);
      this.#onPair(request);
    }, PATIENCE);
  }

  addTiming(timing: TimedRequest): void {
    const request = takeItem(timing, this.logList);
    if (request) this.#onPair(request, timing);
    else this.perfList.push(timing);
  }
}

/**
 * Takes the other sight of a request out of the list. The nearest, as calls of one address may run
 * side by side.
 */
function takeItem<Sight extends FinishedRequest | TimedRequest>(
  { address, begin }: FinishedRequest | TimedRequest,
  list: Sight[],
): Sight | undefined {
  const distance = (other: Sight) => Math.abs(other.begin - begin);
  const [nearest] = list
    .filter((other) => other.address === address && distance(other) <= ALLOWANCE)
    .sort((one, other) => distance(one) - distance(other));
  if (nearest) list.splice(list.indexOf(nearest), 1);
  return nearest;
}

/** The browser's entries have no fragment. */
export const pairingAddress = (address: string) => address.replace(/#.*$/s, "");
