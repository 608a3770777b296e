import { toast } from "./toast.ts";

interface WindowWarning {
  /** Told to the user when the browser blocks the window. */
  msg: string;
  showToast?: boolean;
}

/** Opens an address in a new window; says whether there is one. */
export function openWindowOrWarn(
  address: string,
  { msg, showToast = true }: WindowWarning,
): boolean {
  if (window.open(address)) return true;
  if (showToast) toast.error(msg);
  return false;
}
