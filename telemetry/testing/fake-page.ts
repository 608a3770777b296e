import { vi } from "vitest";
import type { PageWindow } from "../shared/page-window.ts";

/** A request that waits for the test's answer. */
export class FakeRequest {
  /**
   * Shared by all requests. Opening a page puts a new array here, so read it afresh instead of
   * holding on to an old one.
   */
  static sent: FakeRequest[] = [];
  url = "";
  method = "";
  body = "";
  readonly headers: Record<string, string> = {};
  timeout = 0;
  status = 0;
  responseText = "";
  onload?: () => void;
  onerror?: (event: unknown) => void;

  open(method: string, url: string) {
    Object.assign(this, { method, url });
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value;
  }
  send(body = "") {
    this.body = body;
    FakeRequest.sent.push(this);
  }

  /**
   * Status and text are set before the handler runs, as it may read them. The wait then lets
   * promise callbacks that are already queued run before the test goes on. A string is sent as it
   * stands, which allows answers that aren't JSON.
   */
  async answer(body: object | string = { result: 1 }, status = 200) {
    this.status = status;
    this.responseText = typeof body === "string" ? body : JSON.stringify(body);
    this.onload?.();
    await Promise.resolve();
  }
  async fail() {
    this.onerror?.({ type: "error" });
    await Promise.resolve();
  }
  /**
   * Throws if the body isn't JSON, as with a request sent without one.
   */
  get data() {
    return JSON.parse(this.body);
  }
}

class FakeStorage {
  readonly values = new Map<string, string>();
  /**
   * A missing key gives null, as in real storage, where the map would give undefined.
   */
  getItem = (key: string) => this.values.get(key) ?? null;
  setItem = (key: string, value: string) => void this.values.set(key, value);
  removeItem = (key: string) => void this.values.delete(key);
}

interface PageOptions {
  address?: string;
  userAgent?: string;
  cookie?: string;
}

/** A page for tests in Node, on the test's clock, with storage and requests of its own. */
export function openFakePage(options: PageOptions = {}) {
  const { address = "https://lumora.example/editor?id=1", cookie = "" } = options;
  const { userAgent = "Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/140.0.0.0" } = options;
  FakeRequest.sent = [];
  const beacons: { url: string; data: { logs: { event_package?: unknown }[] } }[] = [];
  // Its methods are bound below because they fail when called on another object.
  const events = new EventTarget();
  const localStorage = new FakeStorage();
  const sessionStorage = new FakeStorage();
  const page = {
    addEventListener: events.addEventListener.bind(events),
    removeEventListener: events.removeEventListener.bind(events),
    dispatchEvent: events.dispatchEvent.bind(events),
    // The global timer is looked up at each call, so fake timers work even if installed after the
    // page is opened. Node returns an object, which is turned into a number as in browsers.
    setTimeout: (run: () => void, time?: number) => Number(setTimeout(run, time)),
    clearTimeout: (timer?: number) => clearTimeout(timer),
    document: { cookie, referrer: "" },
    navigator: {
      userAgent,
      language: "en-US",
      platform: "Win32",
      maxTouchPoints: 0,
      sendBeacon(url: string, body: string) {
        beacons.push({ url, data: JSON.parse(body) });
        return true;
      },
    },
    location: new URL(address),
    screen: { width: 1920.4, height: 1080 },
    devicePixelRatio: 1,
    localStorage,
    sessionStorage,
  } satisfies PageWindow & Record<string, unknown>;
  // Stays in place until the test calls vi.unstubAllGlobals.
  vi.stubGlobal("window", page);
  vi.stubGlobal("XMLHttpRequest", FakeRequest);
  // Fires both events in the order of a browser that leaves a page.
  const leave = () => {
    events.dispatchEvent(new Event("beforeunload"));
    events.dispatchEvent(new Event("pagehide"));
  };
  return { page, beacons, localStorage, sessionStorage, leave };
}
