import { useAtomValue } from "jotai";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { loginFederated, loginGoogle } from "../../service/accounts.ts";
import {
  FederateLoginStatus,
  LOGIN_TYPE_GOOGLE,
  LOGIN_TYPE_WEIXIN,
} from "../../service/sign-in-states.ts";
import { GOOGLE_AUTH_CLIENT_ID } from "../../settings.ts";
import { store } from "../../store.ts";
import { WaitingScreen } from "../waiting-screen.tsx";
import { startGoogleLogin } from "./google.ts";
import { returnAddress, takeProviderAnswer } from "./redirect.ts";
import {
  federateLoginCallbackAtom,
  federateLoginStartAtom,
  setFederateLoginStatus,
} from "./state.ts";
import { useExchange } from "./use-exchange.ts";
import { executeAuthWeiXinCode } from "./weixin.ts";

/** Signs in with Google or WeChat, from any page: the sign-in widgets only ask for it. */
export function FederateLoginHandler() {
  const { status } = useAtomValue(federateLoginCallbackAtom, { store });
  const googleButton = useRef<HTMLDivElement>(null);
  const exchange = useExchange();

  const fail = () => setFederateLoginStatus(FederateLoginStatus.FEDERATE_AUTH_FAIL);
  const exchangeGoogleCode = (code: string) =>
    exchange(() =>
      loginGoogle({ client_id: GOOGLE_AUTH_CLIENT_ID, redirect_uri: returnAddress(), code }),
    );

  const start = useEffectEvent(() => {
    setFederateLoginStatus(FederateLoginStatus.FEDERATE_AUTH_ING);
    const asked = store.get(federateLoginStartAtom);
    if (asked.startsWith(LOGIN_TYPE_GOOGLE) && googleButton.current) {
      startGoogleLogin(googleButton.current, {
        onCredential: (code) => exchange(() => loginFederated({ code, provider: "Google" })),
        onCode: exchangeGoogleCode,
        onFailure: fail,
      });
    } else if (asked.startsWith(LOGIN_TYPE_WEIXIN)) {
      executeAuthWeiXinCode();
    }
  });

  const finishRedirect = useEffectEvent(() => {
    const answer = takeProviderAnswer();
    if (!answer) return;
    const { code, state } = answer;
    if (code === null) fail();
    else if (state.startsWith(LOGIN_TYPE_GOOGLE)) void exchangeGoogleCode(code);
    else void exchange(() => loginFederated({ code, provider: "Weixin" }));
  });

  useEffect(() => store.sub(federateLoginStartAtom, start), []);
  useEffect(finishRedirect, []);

  return (
    <>
      <div id="google-identity-button" ref={googleButton} hidden />
      {status === FederateLoginStatus.LUMORA_FEDERATE_LOGIN_ING && <ExchangeScreen />}
    </>
  );
}

const FIRST_PROGRESS = 13;
const TICK = 60;
/** Milliseconds until the bar is full, whatever the service's speed. */
const DURATION = 3000;

function ExchangeScreen() {
  const [progress, setProgress] = useState(FIRST_PROGRESS);
  useEffect(() => {
    const step = ((100 - FIRST_PROGRESS) * TICK) / DURATION;
    const timer = setInterval(() => setProgress((value) => Math.min(value + step, 100)), TICK);
    return () => clearInterval(timer);
  }, []);
  return <WaitingScreen progress={progress} />;
}
