import { PWD_MAX_LEN, PWD_MIN_LEN } from "./accounts.ts";

/** The rules for a new password; it must meet all three. */
type PasswordChecks = [
  /** At least three of: upper-case letter, lower-case letter, digit, symbol. */
  mixed: boolean,
  /** Only letters, digits and symbols, and no space. */
  plain: boolean,
  length: boolean,
];

export function checkRegisterPwd(password: string): PasswordChecks {
  const classes = [/[A-Z]/, /[a-z]/, /[0-9]/, /[!-/:-@[-`{-~]/];
  return [
    classes.filter((one) => one.test(password)).length >= 3,
    /^[!-~]+$/.test(password),
    password.length >= PWD_MIN_LEN && password.length <= PWD_MAX_LEN,
  ];
}
