/**
 * Where the page lives in the desktop window. It never changes, because the page's cookies and local
 * storage belong to it.
 */
export const DESKTOP_ORIGIN = "https://lumora.internal";

/** What the desktop shell offers its page as `window.desktopAPI`; in a browser there is none. */
export interface DesktopApi {
  readonly isDesktopShell: true;
  readonly isMac: boolean;
  readonly isWindows: boolean;
  readonly isLinux: boolean;
  /** The system's own title bar stands above the page, which else brings one itself. */
  readonly hasTitleBar: boolean;
  getAppVersion(): Promise<string>;
  /** "darwin", "win32" or "linux". */
  getPlatform(): Promise<string>;
  /** Opens a web address in the system's browser; any other address is ignored. */
  openExternal(address: string): Promise<void>;
}

declare global {
  interface Window {
    readonly desktopAPI?: DesktopApi;
  }
}
