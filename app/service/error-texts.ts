import { type ServiceError, ServiceErrorCode, TaskErrorCode } from "#app/contract";
import { getQ18n, type SourceText } from "#i18n";
import { isServiceError, NoAnswer } from "./refusal.ts";

const STORAGE_FULL = "The disk is full. Free some space, then try again.";

const refusals = new Map<string, SourceText>([
  [ServiceErrorCode.ACCOUNT_NOT_REGISTER, "The email address has not been registered"],
  [ServiceErrorCode.ACCOUNT_REGISTER_FAIL_EMAIL_EXIST, "The email address has been registered"],
  [
    ServiceErrorCode.MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST,
    "The email address has not been admitted to the beta",
  ],
  [ServiceErrorCode.EMAIL_INVALID, "Invalid email address"],
  [ServiceErrorCode.PASSWORD_INCORRECT, "Your password is incorrect"],
  [ServiceErrorCode.PASSWORD_INVALID, "Invalid password format. Please try again."],
  [ServiceErrorCode.VALID_CODE_INCORRECT, "Your verification code is incorrect"],
  [ServiceErrorCode.TOO_MANY_REQUESTS, "Too many requests. Please try again later."],
  [ServiceErrorCode.FEDERATED_LOGIN_FAIL, "Sign-in failed. Please try again."],
  [ServiceErrorCode.TOKEN_INVALID, "Your sign-in has expired. Please sign in again."],
  [ServiceErrorCode.NOT_FOUND, "This item no longer exists"],
  [ServiceErrorCode.EDIT_OUTDATED, "This project was changed in another window"],
  [ServiceErrorCode.OPERATION_NOT_AVAILABLE, "This feature is not available yet"],
  [ServiceErrorCode.STORAGE_FULL, STORAGE_FULL],
  [ServiceErrorCode.SERVICE_FAILED, "Something went wrong on our side. Please try again later."],
]);
const UNREACHABLE = "The service can't be reached. Please check your network and try again.";

const taskFailures = new Map<number, SourceText>([
  [TaskErrorCode.MEDIA_UNREADABLE, "The file could not be read"],
  [TaskErrorCode.NO_SPEECH, "No speech was found. Only English can be recognized."],
  [TaskErrorCode.DURATION_UNSUITABLE, "The video is too short or too long"],
  [TaskErrorCode.CONTENT_REFUSED, "The content did not pass the review"],
  [TaskErrorCode.SPEECH_UNSUPPORTED, "Only speech in English can be recognised"],
  [TaskErrorCode.NOTHING_FITS, "Nothing in the video fits what you asked for"],
  [TaskErrorCode.STORAGE_FULL, STORAGE_FULL],
  [TaskErrorCode.TIMED_OUT, "Processing took too long, please try again later"],
]);

/** Why a call failed, in the user's language; empty when nobody knows. */
export function getErrorMsgFromServer(error: unknown): string {
  const { text } = getErrorInfoWithError(error);
  if (text) return getQ18n()?.getText(text) ?? text;
  return isServiceError(error) ? (error.detail.msg ?? "") : "";
}

export function getErrorInfoWithError(error: unknown): { text?: SourceText } {
  if (isServiceError(error)) return { text: refusals.get(error.detail.code) };
  return error instanceof NoAnswer ? { text: UNREACHABLE } : {};
}

/** For the `error_code` of a failed task. */
export function getErrorInfoWithCode(code: number): { text?: SourceText; image?: string } {
  return { text: taskFailures.get(code) };
}

/** The field of a form that a refusal speaks about, counted from 1; 0 for none. */
function fieldOf(error: unknown, ...fields: ServiceError["detail"]["code"][][]): number {
  if (!isServiceError(error)) return 0;
  const { code } = error.detail;
  return fields.findIndex((codes) => codes.includes(code)) + 1;
}

const aboutTheAddress = [
  ServiceErrorCode.ACCOUNT_NOT_REGISTER,
  ServiceErrorCode.ACCOUNT_REGISTER_FAIL_EMAIL_EXIST,
  ServiceErrorCode.MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST,
  ServiceErrorCode.EMAIL_INVALID,
];

/** 1: the e-mail address, 2: the password. */
export function checkLoginFieldError(error: unknown): number {
  return fieldOf(error, aboutTheAddress, [ServiceErrorCode.PASSWORD_INCORRECT]);
}

/** 1: the e-mail address. */
export function checkSendCodeFieldError(error: unknown): number {
  return fieldOf(error, aboutTheAddress);
}

/** 1: the mailed code, 2: the password. */
export function checkRegisterFieldError(error: unknown): number {
  return fieldOf(
    error,
    [ServiceErrorCode.VALID_CODE_INCORRECT],
    [ServiceErrorCode.PASSWORD_INVALID],
  );
}
