/** The user's own list of filler words, which is kept with the account. */

import { atom } from "jotai";
import { accountInfoAtom, updateUserPreferences } from "#app";
import { store } from "#app/store";

/** Of one entry. */
export const WORD_MAX_LENGTH = 30;
export const DICTIONARY_CAPACITY = 1000;

const none: string[] = [];

export const fillerWordsAtom = atom(
  (get) => get(accountInfoAtom)?.user_preferences.fillerwords ?? none,
);

let lastSave: Promise<void> = Promise.resolve();

/** Stores another list, one change after the other. Rejects when the service hasn't stored it. */
export function saveFillerWords(change: (words: readonly string[]) => string[]): Promise<void> {
  const save = lastSave.then(async () => {
    const fillerwords = change(store.get(fillerWordsAtom));
    await updateUserPreferences({ fillerwords });
    store.set(
      accountInfoAtom,
      (account) =>
        account && { ...account, user_preferences: { ...account.user_preferences, fillerwords } },
    );
  });
  lastSave = save.catch(() => {});
  return save;
}
