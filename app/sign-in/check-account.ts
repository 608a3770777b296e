import type { AccountInfo } from "#app/contract";
import { reporter } from "../reporter.ts";
import { callService, isServiceError } from "../service/index.ts";
import { LStorage } from "../storage.ts";
import { accountInfoAtom, store } from "../store.ts";

/** Asks the service who is signed in, and lets every page know. */
export async function checkAccount(): Promise<AccountInfo> {
  const token = LStorage.getBearer();
  const held = store.get(accountInfoAtom);
  // Not for another sign-in, and not over what a page changed while the service was answering.
  const isCurrent = () => LStorage.getBearer() === token && store.get(accountInfoAtom) === held;
  try {
    const account = await callService("getAccount", {});
    if (isCurrent()) {
      reporter.updateUserId(account.email || account.id);
      store.set(accountInfoAtom, account);
    }
    return account;
  } catch (error) {
    // Only the service can end a sign-in: a moment without network must not throw out who is working.
    if (isServiceError(error) && LStorage.getBearer() === token) store.set(accountInfoAtom, null);
    throw error;
  }
}
