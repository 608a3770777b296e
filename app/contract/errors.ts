/** What the service answers, with a status of 400 or more, when it refuses a request. */
export interface ServiceError {
  detail: {
    code: ServiceErrorCode;
    /** The service's own wording, in English. */
    msg?: string;
  };
}

export const ServiceErrorCode = {
  /** The e-mail address has no account. */
  ACCOUNT_NOT_REGISTER: "ACCOUNT_NOT_REGISTER",
  ACCOUNT_REGISTER_FAIL_EMAIL_EXIST: "ACCOUNT_REGISTER_FAIL_EMAIL_EXIST",
  /** The e-mail address is not admitted to the beta. */
  MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST: "MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST",
  EMAIL_INVALID: "EMAIL_INVALID",
  PASSWORD_INCORRECT: "PASSWORD_INCORRECT",
  /** A new password that breaks the rules. */
  PASSWORD_INVALID: "PASSWORD_INVALID",
  /** The mailed code is wrong, used, replaced by a later one or too old. */
  VALID_CODE_INCORRECT: "VALID_CODE_INCORRECT",
  TOO_MANY_REQUESTS: "TOO_MANY_REQUESTS",
  /** Google or WeChat did not confirm the sign-in. */
  FEDERATED_LOGIN_FAIL: "FEDERATED_LOGIN_FAIL",
  /** The bearer token is missing, unknown or expired; the status is 401. */
  TOKEN_INVALID: "TOKEN_INVALID",
  ARGUMENT_INVALID: "ARGUMENT_INVALID",
  NOT_FOUND: "NOT_FOUND",
  /** The project holds an edit that the sender of another one doesn't know. */
  EDIT_OUTDATED: "EDIT_OUTDATED",
  /** The service knows the operation and does not offer it. */
  OPERATION_NOT_AVAILABLE: "OPERATION_NOT_AVAILABLE",
  /** The service has no room left for what it should keep; the status is 507. */
  STORAGE_FULL: "STORAGE_FULL",
  SERVICE_FAILED: "SERVICE_FAILED",
} as const;
export type ServiceErrorCode = (typeof ServiceErrorCode)[keyof typeof ServiceErrorCode];

export const {
  ACCOUNT_NOT_REGISTER,
  ACCOUNT_REGISTER_FAIL_EMAIL_EXIST,
  MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST,
} = ServiceErrorCode;

/** Why a task failed: the `error_code` of its answers. 0 stands for no known reason. */
export const TaskErrorCode = {
  UNKNOWN: 0,
  /** A file could not be read as a video or a picture. */
  MEDIA_UNREADABLE: 1,
  /** The video has no speech to work with. */
  NO_SPEECH: 2,
  /** Too short or too long for the task. */
  DURATION_UNSUITABLE: 3,
  /** Content review refused the material or the prompt. */
  CONTENT_REFUSED: 4,
  TIMED_OUT: 5,
  /** Speech in a language that is not recognised, or no recogniser on this system. */
  SPEECH_UNSUPPORTED: 6,
  /** Nothing in the video is what the user asked for. */
  NOTHING_FITS: 7,
  /** The service had no room left for its files. */
  STORAGE_FULL: 8,
  /** The speech doesn't sound like English. The user may say that it is. */
  LANGUAGE_DOUBTFUL: 9,
} as const;
export type TaskErrorCode = (typeof TaskErrorCode)[keyof typeof TaskErrorCode];
