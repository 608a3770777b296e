export type CommonFields = Readonly<Record<string, unknown>>;

export interface LoggedEvent {
  /** "PV", "SHOW", "CLICK" or "CUSTOM". */
  type: string;
  action: string;
  params?: CommonFields;
  content?: CommonFields;
  /** Address of the page and time of the event. */
  href: string;
  time: number;
  common: CommonFields;
}

/** The event logger. It keeps the newest events in memory and sends nothing yet. */
export class Sondrel {
  static readonly limit = 500;
  #common: CommonFields;
  #events: LoggedEvent[] = [];

  constructor(common: CommonFields = {}) {
    this.#common = common;
  }

  /** Newest last. */
  get events(): readonly LoggedEvent[] {
    return this.#events;
  }

  collect(type: string, action: string, params?: CommonFields, content?: CommonFields): void {
    this.#events.push({
      type,
      action,
      params,
      content,
      href: globalThis.location?.href ?? "",
      time: Date.now(),
      common: this.#common,
    });
    if (this.#events.length > Sondrel.limit) this.#events.shift();
  }

  /** For events that can't wait for the next batch. */
  sendImmediately(...event: Parameters<Sondrel["collect"]>): void {
    this.collect(...event);
  }

  /** Later events carry these fields too. */
  updateCommonPackage(fields: CommonFields): void {
    this.#common = { ...this.#common, ...fields };
  }
}
