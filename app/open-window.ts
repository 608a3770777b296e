import { isDesktopShell } from "./desktop.ts";
import { toast } from "./toast.ts";

interface WindowWarning {
  /** What the user reads when the browser blocks the window. */
  msg: string;
  showToast?: boolean;
}

/** Opens an address in a new window, and says whether it could. */
export function openWindowOrWarn(
  address: string,
  { msg, showToast = true }: WindowWarning,
): boolean {
  // The desktop window blocks none. It answers nothing for what the system's browser opens.
  if (window.open(address) || isDesktopShell()) return true;
  if (showToast) toast.error(msg);
  return false;
}
