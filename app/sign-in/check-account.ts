import { replaceEqualDeep } from "@tanstack/react-query";
import { type AccountInfo, ServiceErrorCode } from "#app/contract";
import { callService } from "../service/call.ts";
import { isServiceError } from "../service/refusal.ts";
import { LStorage } from "../storage.ts";
import { accountInfoAtom, store } from "../store.ts";

/** Whether the service has decided, and not just failed to answer. */
export function isRefusal(error: unknown): boolean {
  return isServiceError(error) && error.detail.code !== ServiceErrorCode.SERVICE_FAILED;
}

/** Asks the service who is signed in, and lets every page know. */
export async function checkAccount(): Promise<AccountInfo> {
  const token = LStorage.getBearer();
  const held = store.get(accountInfoAtom);
  // Not for another sign-in, and not over what a page changed while the service was answering.
  const isCurrent = () => LStorage.getBearer() === token && store.get(accountInfoAtom) === held;
  try {
    const account = await callService("getAccount", {});
    // An equal answer keeps the held record, so that no page is drawn again for it.
    if (isCurrent()) store.set(accountInfoAtom, replaceEqualDeep(held, account));
    return account;
  } catch (error) {
    // Only a refusal ends a sign-in: a moment without the service must not throw out who is working.
    if (isRefusal(error) && LStorage.getBearer() === token) store.set(accountInfoAtom, null);
    throw error;
  }
}
