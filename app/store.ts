import { atom, createStore } from "jotai";
import type { AccountInfo } from "#app/contract";

/** The one state store of the page; components reach it through its provider, others directly. */
export const store = createStore();

/** The signed-in account, or null. */
export const accountInfoAtom = atom<AccountInfo | null>(null);

/** Counts up to make the asset lists load again. */
export const needRefreshListAtom = atom(0);
