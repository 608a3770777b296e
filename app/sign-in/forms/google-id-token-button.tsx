import { GoogleLogin, type GoogleLoginProps } from "@react-oauth/google";
import { type CSSProperties, useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "#i18n";
import { loginFederated } from "../../service/accounts.ts";
import { FederateLoginStatus } from "../../service/sign-in-states.ts";
import { setFederateLoginStatus } from "../federated/state.ts";
import { useExchange } from "../federated/use-exchange.ts";
import { GoogleMark } from "./google-mark.tsx";
import { ProviderButton } from "./provider-button.tsx";

interface GoogleIdTokenButtonProps
  extends Pick<GoogleLoginProps, "text" | "theme" | "size" | "shape" | "width"> {
  onError?: (error: Error) => void;
  className?: string;
  /** For Google's own button, should it have to be shown. */
  style?: CSSProperties;
  height?: number | string;
}

/** Stands for Google's own button, which is there but hidden, and presses it. */
export function GoogleIdTokenButton({
  onError,
  className,
  style,
  height,
  text = "signin_with",
  theme = "outline",
  size = "large",
  shape = "rectangular",
  width = "240px",
}: GoogleIdTokenButtonProps) {
  const { t } = useTranslation();
  const container = useRef<HTMLDivElement>(null);
  const [canPress, setCanPress] = useState(true);
  const exchange = useExchange();

  const googleButton = () => container.current?.querySelector<HTMLElement>('[role="button"]');
  const lookForButton = useEffectEvent(() => setCanPress(Boolean(googleButton())));
  useEffect(() => {
    const timer = setTimeout(() => lookForButton(), 5000);
    return () => clearTimeout(timer);
  }, []);

  const fail = (message: string) => {
    setFederateLoginStatus(FederateLoginStatus.FEDERATE_AUTH_FAIL);
    onError?.(new Error(message));
  };

  return (
    <>
      <div ref={container} hidden={canPress} style={{ height, ...style }}>
        <GoogleLogin
          text={text}
          theme={theme}
          size={size}
          shape={shape}
          width={width}
          onSuccess={({ credential }) => {
            if (!credential) fail("No credential received from Google");
            else void exchange(() => loginFederated({ code: credential, provider: "Google" }));
          }}
          onError={() => fail("Google refused the sign-in")}
        />
      </div>
      {canPress && (
        <ProviderButton className={className} onClick={() => googleButton()?.click()}>
          <GoogleMark />
          {t("Continue with Google")}
        </ProviderButton>
      )}
    </>
  );
}
