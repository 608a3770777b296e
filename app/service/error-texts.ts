import { ServiceErrorCode, TaskErrorCode } from "#app/contract";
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
  [
    TaskErrorCode.LANGUAGE_DOUBTFUL,
    "Only English is recognized. If this is English, select it first.",
  ],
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

/** The field that a refused sign-in, or a refused request for a code, is about. */
export const LoginField = { NONE: 0, EMAIL: 1, PASSWORD: 2 } as const;
/** The field that a refused registration, or a refused new password, is about. */
export const RegisterField = { NONE: 0, CODE: 1, PASSWORD: 2 } as const;

const aboutTheAddress = new Set<string | undefined>([
  ServiceErrorCode.ACCOUNT_NOT_REGISTER,
  ServiceErrorCode.ACCOUNT_REGISTER_FAIL_EMAIL_EXIST,
  ServiceErrorCode.MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST,
  ServiceErrorCode.EMAIL_INVALID,
]);

const codeOf = (error: unknown) => (isServiceError(error) ? error.detail.code : undefined);

export function checkLoginFieldError(error: unknown): number {
  if (codeOf(error) === ServiceErrorCode.PASSWORD_INCORRECT) return LoginField.PASSWORD;
  return checkSendCodeFieldError(error);
}

export function checkSendCodeFieldError(error: unknown): number {
  return aboutTheAddress.has(codeOf(error)) ? LoginField.EMAIL : LoginField.NONE;
}

export function checkRegisterFieldError(error: unknown): number {
  switch (codeOf(error)) {
    case ServiceErrorCode.VALID_CODE_INCORRECT:
      return RegisterField.CODE;
    case ServiceErrorCode.PASSWORD_INVALID:
      return RegisterField.PASSWORD;
    default:
      return RegisterField.NONE;
  }
}
