import { GoogleOAuthProvider } from "@react-oauth/google";
import type { ReactNode } from "react";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { isDesktopShell } from "../../desktop.ts";
import { LOGIN_TYPE_GOOGLE, LOGIN_TYPE_WEIXIN } from "../../service/sign-in-states.ts";
import { GOOGLE_AUTH_CLIENT_ID, LOGIN_GOOGLE_BY_ID_TOKEN } from "../../settings.ts";
import { LStorage } from "../../storage.ts";
import { startFederatedLogin } from "../federated/state.ts";
import { GoogleIdTokenButton } from "./google-id-token-button.tsx";
import { GoogleMark } from "./google-mark.tsx";
import { ProviderButton } from "./provider-button.tsx";

/** The ways in without a password: WeChat in a browser, Google in the desktop window. */
export function OtherLoginWays({ className }: { className?: string }) {
  const { t } = useTranslation();
  const line = <span aria-hidden="true" className="h-px flex-1 bg-border" />;
  return (
    <div className={cn("flex flex-col gap-10", className)}>
      <div className="flex items-center gap-4 text-foreground-tertiary text-xs">
        {line}
        {t("OR")}
        {line}
      </div>
      {providerButton()}
    </div>
  );
}

function providerButton(): ReactNode {
  if (!isDesktopShell()) return <WeChatLoginButton />;
  if (!import.meta.env.PROD) return null;
  if (!LOGIN_GOOGLE_BY_ID_TOKEN) return <GoogleLoginButton />;
  return (
    <GoogleOAuthProvider clientId={GOOGLE_AUTH_CLIENT_ID} locale={LStorage.getLang() ?? "en"}>
      <GoogleIdTokenButton
        text="continue_with"
        theme="filled_black"
        width="360px"
        size="large"
        shape="rectangular"
      />
    </GoogleOAuthProvider>
  );
}

export function WeChatLoginButton({ className }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <ProviderButton className={className} onClick={() => startFederatedLogin(LOGIN_TYPE_WEIXIN)}>
      <QIconComponent name="lumora_common_system_wechat" size={24} color="var(--positive)" />
      {t("WeChat")}
    </ProviderButton>
  );
}

export function GoogleLoginButton({ className }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <ProviderButton className={className} onClick={() => startFederatedLogin(LOGIN_TYPE_GOOGLE)}>
      <GoogleMark />
      {t("Continue with Google")}
    </ProviderButton>
  );
}
