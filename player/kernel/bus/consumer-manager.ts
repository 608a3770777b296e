import type { Logger } from "#logging";
import { AbstractDestroyable, KEvents } from "#player/base";
import type { KernelBus, KernelEvents } from "./kernel-events.ts";

const TAG = "event-bus-consumer-manager";

/** Handlers are found by the name of their event: "keyFrame" calls `onKeyFrame`. */
export type BusHandlers = {
  [Event in KEvents as `on${Capitalize<Event>}`]?: (
    payload: KernelEvents[Event],
    // An answer with `stop` hides the event from the consumers behind.
    // biome-ignore lint/suspicious/noConfusingVoidType: handlers need not answer
  ) => { stop?: boolean } | void;
};

/** Sees everything that happens in a kernel, after the kernel's own parts. */
export abstract class EventBusConsumer extends AbstractDestroyable {
  private evt: KernelBus | undefined;

  abstract getName(): string;

  setEvtEmitter(evt: KernelBus): void {
    this.evt = evt;
  }

  emit<Event extends KEvents>(event: Event, payload: KernelEvents[Event]): void {
    this.evt?.emit(event, payload);
  }
}

/** Hands every event of the bus to the consumers, one after the other. */
export class EventBusConsumerManager {
  private consumers: EventBusConsumer[] = [];

  constructor(
    private readonly logger: Logger,
    readonly evt: KernelBus,
  ) {
    logger.i(TAG, "constructor");
    const bus = evt.as("reports");
    for (const event of Object.values(KEvents)) {
      const handler = `on${event.charAt(0).toUpperCase()}${event.slice(1)}`;
      bus.on(event, (payload) => this.dispatch(handler, payload));
    }
  }

  register(consumer: EventBusConsumer, first = false): void {
    this.logger.i(TAG, "register", consumer.getName());
    if (first) this.consumers.unshift(consumer);
    else this.consumers.push(consumer);
    consumer.setEvtEmitter(this.evt);
  }

  unregister(consumer: EventBusConsumer): void {
    this.consumers = this.consumers.filter((entry) => entry !== consumer);
  }

  /** The bus falls silent: the listeners of all other parts go too. */
  destroy(): void {
    this.logger.i(TAG, "destroy");
    this.evt.close();
    this.consumers = [];
  }

  private dispatch(name: string, payload: unknown): void {
    for (const consumer of this.consumers) {
      const handler: unknown = Reflect.get(consumer, name);
      if (typeof handler === "function" && handler.call(consumer, payload)?.stop) return;
    }
  }
}
