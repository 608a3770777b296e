/** Longest e-mail address, in characters. */
export const ACCOUNT_MAX_LEN = 100;
export const PWD_MIN_LEN = 8;
export const PWD_MAX_LEN = 32;
/** Digits of a mailed code. */
export const CODE_LEN = 6;
/** Milliseconds for which a mailed code is good. */
export const VALID_CODE_LIFE = 10 * 60_000;
/** Milliseconds before another code may be sent. */
export const RE_SEND_INTERVAL = 60_000;

/** What a mailed code is for. */
export const SEND_VALID_CODE_BY_REGISTER = "REGISTER";
export const SEND_VALID_CODE_BY_RESET_PWD = "RESET_PWD";
type ValidCodeScene = typeof SEND_VALID_CODE_BY_REGISTER | typeof SEND_VALID_CODE_BY_RESET_PWD;

export interface LoginForm {
  /** The e-mail address. */
  username: string;
  password: string;
}

/** Sets the password of a new account or of a known one. */
export interface PasswordForm {
  email: string;
  password: string;
  /** The code mailed to that address. */
  validate_code: string;
}

export interface ValidCodeRequest {
  email: string;
  scene: ValidCodeScene;
}

export interface FederatedLogin {
  /** Google's identity credential or WeChat's authorization code. */
  code: string;
  provider: "Google" | "Weixin";
}

export interface GoogleLogin {
  client_id: string;
  redirect_uri: string;
  /** Google's authorization code. */
  code: string;
}

export interface TokenAnswer {
  access_token: string;
}

export interface UserPreferences {
  /** Words that captions should get right. */
  hotwords?: string[];
  /** Words that smart trim looks for. */
  fillerwords?: string[];
}

export interface AccountInfo {
  id: string;
  email: string;
  nickname: string;
  /** Address of the avatar; empty without one. */
  head_url: string;
  user_preferences: UserPreferences;
}

export interface WaitListAnswer {
  /** Nothing for an address that is not on the wait list. */
  wait_user?: {
    /** 1 once the questionnaire was answered. */
    is_submitted_questions: 0 | 1;
  } | null;
}

export interface WaitListForm {
  email: string;
  /** By question, both as the English texts on the page. */
  answers: Record<string, string | string[]>;
}
