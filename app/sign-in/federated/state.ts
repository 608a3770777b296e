import { atom } from "jotai";
import {
  FederateLoginStatus,
  type LOGIN_TYPE_GOOGLE,
  type LOGIN_TYPE_WEIXIN,
} from "../../service/sign-in-states.ts";
import { store } from "../../store.ts";

export type LoginType = typeof LOGIN_TYPE_GOOGLE | typeof LOGIN_TYPE_WEIXIN;

/** A provider's type and the time of the press, so that each press starts another sign-in. */
export const federateLoginStartAtom = atom("");

export function startFederatedLogin(type: LoginType): void {
  store.set(federateLoginStartAtom, `${type}_${Date.now()}`);
}

interface FederateLoginCallback {
  status: FederateLoginStatus;
  /** `time` is when the status came about. */
  data: { time: number };
}

export const federateLoginCallbackAtom = atom<FederateLoginCallback>({
  status: FederateLoginStatus.NONE,
  data: { time: 0 },
});

export function setFederateLoginStatus(status: FederateLoginStatus): void {
  store.set(federateLoginCallbackAtom, (previous) => ({
    ...previous,
    status,
    data: { time: Date.now() },
  }));
}
