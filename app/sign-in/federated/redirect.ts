import { DEFAULT_NEW_PATH } from "../../settings.ts";
import type { LoginType } from "./state.ts";

/** Where Google and WeChat send the user back to. */
export const returnAddress = () => location.origin + DEFAULT_NEW_PATH;

const STATE_KEY = "lumora-sign-in-state";

/** A `state` that only this window knows; it comes back with the provider's answer. */
export function newRedirectState(type: LoginType): string {
  const state = `${type}_${crypto.randomUUID()}`;
  sessionStorage.setItem(STATE_KEY, state);
  return state;
}

interface ProviderAnswer {
  /** Missing when the user refused. */
  code: string | null;
  state: string;
}

let answer: ProviderAnswer | undefined;

/**
 * Takes a provider's answer out of the page's address. To be called before anything that reports the
 * address: who reads the one-time code could sign in with it.
 */
export function hideProviderAnswer(): void {
  const url = new URL(location.href);
  const code = url.searchParams.get("code");
  const state = url.searchParams.get("state");
  if (code === null && state === null) return;
  url.searchParams.delete("code");
  url.searchParams.delete("state");
  history.replaceState(history.state, "", url);
  if (state !== null) answer = { code, state };
}

/** The answer to the sign-in that this window started last; once. */
export function takeProviderAnswer(): ProviderAnswer | undefined {
  const taken = answer;
  answer = undefined;
  if (!taken) return undefined;
  const expected = sessionStorage.getItem(STATE_KEY);
  sessionStorage.removeItem(STATE_KEY);
  return taken.state === expected ? taken : undefined;
}
