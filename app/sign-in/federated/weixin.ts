import { LOGIN_TYPE_WEIXIN } from "../../service/sign-in-states.ts";
import { WEIXIN_AUTH_BASE_URL, WEIXIN_AUTH_CLIENT_ID } from "../../settings.ts";
import { newRedirectState, returnAddress } from "./redirect.ts";

/** Leaves for WeChat's page with the code to scan. */
export function executeAuthWeiXinCode(): void {
  const url = new URL(WEIXIN_AUTH_BASE_URL);
  // WeChat wants them in this order.
  url.searchParams.set("appid", WEIXIN_AUTH_CLIENT_ID);
  url.searchParams.set("redirect_uri", returnAddress());
  url.searchParams.set("response_type", "code");
  url.searchParams.set("scope", "snsapi_login");
  url.searchParams.set("state", newRedirectState(LOGIN_TYPE_WEIXIN));
  url.hash = "wechat_redirect";
  location.assign(url);
}
