/** What the shell asks of a window host, whatever web view it is made of. */
export interface WebViewHost {
  /** Opens the application's window: once after the start, and again in `onActivate`. */
  createWindow(): Promise<void>;
  /** Closes every window once its page has stored its user's work, or after some seconds. */
  closeWindows(): Promise<void>;
  /** Closes every window without asking their pages. */
  quit(): Promise<void>;
  /** Settles when the host is gone, by `quit` or by itself. */
  readonly ended: Promise<void>;
}

export interface HostSettings {
  name: string;
  /** Language of the web view itself, whatever the system's. */
  language: string;
  /** Keeps cookies and local storage between starts. */
  profileFolder: string;
  developerTools: boolean;
  site?: Site;
  window: WindowSettings;
  /** The user asks for the application while it runs without a window, as by its icon in the dock. */
  onActivate(): Promise<void>;
  /** The last one, child windows included. */
  onAllWindowsClosed(): Promise<void>;
}

/** An origin that no network knows: the application answers it. */
export interface Site {
  origin: string;
  respond(request: SiteRequest): Promise<SiteResponse>;
}

export interface SiteRequest {
  address: string;
  /** Whether a window or frame loads it as its page. */
  isPage: boolean;
}

export interface SiteResponse {
  status: number;
  headers: Record<string, string>;
  body: Uint8Array;
}

export interface Size {
  width: number;
  height: number;
}

export interface WindowSettings {
  address: string;
  size: Size;
  minimumSize: Size;
  /** Seen until the page paints. */
  backgroundColor: string;
  /**
   * An expression whose value is a function. Each page of the address's origin calls it with a
   * `PageRequest` and a `WindowFrame` before its own scripts run; other pages never see it.
   */
  pageScript: string;
  answer(channel: string, argument: unknown): Promise<unknown>;
  /** Size of a window that a page opens, or undefined when it may not stay open. */
  sizeOfOpened(address: string): Size | undefined;
}

export interface WindowFrame {
  /** The system's own title bar stands above the page. */
  hasTitleBar: boolean;
}

export type PageRequest = (channel: string, argument?: unknown) => Promise<unknown>;
