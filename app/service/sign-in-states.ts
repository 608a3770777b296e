/** Sending a code by mail. */
export const ValidCodeStatus = {
  NONE: "NONE",
  SENDING: "SENDING",
  SEND_SUCC: "SEND_SUCC",
  SEND_FAIL: "SEND_FAIL",
} as const;
export type ValidCodeStatus = (typeof ValidCodeStatus)[keyof typeof ValidCodeStatus];

/** Signing in with Google or WeChat: first their part, then the exchange with our service. */
export const FederateLoginStatus = {
  NONE: "NONE",
  FEDERATE_AUTH_ING: "FEDERATE_AUTH_ING",
  FEDERATE_AUTH_SUCC: "FEDERATE_AUTH_SUCC",
  FEDERATE_AUTH_FAIL: "FEDERATE_AUTH_FAIL",
  LUMORA_FEDERATE_LOGIN_ING: "LUMORA_FEDERATE_LOGIN_ING",
  LUMORA_FEDERATE_LOGIN_SUCC: "LUMORA_FEDERATE_LOGIN_SUCC",
  LUMORA_FEDERATE_LOGIN_FAIL: "LUMORA_FEDERATE_LOGIN_FAIL",
} as const;
export type FederateLoginStatus = (typeof FederateLoginStatus)[keyof typeof FederateLoginStatus];

/** They begin the `state` that a provider gives back, so neither may begin the other. */
export const LOGIN_TYPE_GOOGLE = "google";
export const LOGIN_TYPE_WEIXIN = "weixin";
