import { z } from "zod";
import {
  checkRegisterPwd,
  SEND_VALID_CODE_BY_REGISTER,
  SEND_VALID_CODE_BY_RESET_PWD,
} from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import type { Accounts } from "./accounts.ts";
import type { MailCodes } from "./mail-codes.ts";
import type { Outbox } from "./outbox.ts";
import { hashPassword, isPassword } from "./password.ts";
import { PasswordTries } from "./password-tries.ts";
import { readEmail } from "./read-email.ts";
import type { Tokens } from "./tokens.ts";
import { usualFillerWords } from "./usual-filler-words.ts";

interface AccountServices {
  accounts: Accounts;
  tokens: Tokens;
  mailCodes: MailCodes;
  outbox: Outbox;
  /** Whether an address may join the beta. */
  isAdmitted(email: string): boolean;
}

const mailTexts = new Map([
  [SEND_VALID_CODE_BY_REGISTER, { subject: "Welcome to Lumora", use: "create your account" }],
  [SEND_VALID_CODE_BY_RESET_PWD, { subject: "Your new password", use: "set a new password" }],
]);

const passwordForm = z.object({ email: text, password: text, validate_code: text });
const words = z.array(text).optional();
const preferencesForm = z.object({ hotwords: words, fillerwords: words });

export function accountOperations(services: AccountServices) {
  const { accounts, tokens, mailCodes, outbox, isAdmitted } = services;
  const passwordTries = new PasswordTries();

  return {
    login: taking(z.object({ username: text, password: text }), async (sent) => {
      const email = readEmail(sent.username);
      const account = accounts.withEmail(email);
      if (!account) throw notRegistered();
      const { password } = sent;
      passwordTries.begin(email);
      const { passwordHash } = account;
      const isRight = passwordHash !== undefined && (await isPassword(password, passwordHash));
      // Read again: the password may have been reset in the meantime.
      if (!isRight || accounts.get(account.id)?.passwordHash !== passwordHash) {
        throw new Refusal("PASSWORD_INCORRECT", "Your password is incorrect");
      }
      passwordTries.succeed(email);
      return { access_token: tokens.issue(account.id) };
    }),

    mail_validate_code: taking(z.object({ email: text, scene: text }), ({ scene, ...sent }) => {
      const email = readEmail(sent.email);
      const mail = mailTexts.get(scene);
      if (!mail) throw new Refusal("ARGUMENT_INVALID", "The scene is unknown");
      const known = accounts.withEmail(email) !== undefined;
      if (known && scene === SEND_VALID_CODE_BY_REGISTER) throw alreadyRegistered();
      if (!known && !isAdmitted(email)) {
        throw new Refusal(
          "MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST",
          "The email address is not on the beta list",
        );
      }
      const code = mailCodes.issue(email, scene);
      outbox.send({
        to: email,
        subject: mail.subject,
        text: `Your verification code is ${code}.\n\nEnter it in Lumora to ${mail.use}. If you didn't ask for it, ignore this mail.`,
      });
    }),

    register: taking(passwordForm, async (sent) => {
      const email = readEmail(sent.email);
      if (accounts.withEmail(email)) throw alreadyRegistered();
      const passwordHash = await takeNewPassword(email, SEND_VALID_CODE_BY_REGISTER, sent);
      accounts.create({ email, nickname: email.replace(/@.*/, ""), passwordHash });
    }),

    resetPwd: taking(passwordForm, async (sent) => {
      const email = readEmail(sent.email);
      const account = accounts.withEmail(email);
      if (!account) throw notRegistered();
      const passwordHash = await takeNewPassword(email, SEND_VALID_CODE_BY_RESET_PWD, sent);
      accounts.update(account.id, { passwordHash });
      passwordTries.succeed(email);
      // Whoever knew the old password may be signed in with it.
      tokens.expireAll(account.id);
    }),

    getAccount(call) {
      const { id, email, nickname, preferences } = call.account();
      const user_preferences = { fillerwords: usualFillerWords, ...preferences };
      return { id, email, nickname, head_url: "", user_preferences };
    },

    updateUserPreferences: taking(preferencesForm, ({ hotwords, fillerwords }, call) => {
      const { id, preferences } = call.account();
      accounts.update(id, {
        preferences: {
          ...preferences,
          ...(hotwords && { hotwords }),
          ...(fillerwords && { fillerwords }),
        },
      });
    }),
  } satisfies Partial<Handlers>;

  /** Spends the mailed code last, so that a refused password doesn't cost the user another mail. */
  function takeNewPassword(
    email: string,
    scene: string,
    { password, validate_code }: z.infer<typeof passwordForm>,
  ): Promise<string> {
    if (checkRegisterPwd(password).includes(false)) {
      throw new Refusal("PASSWORD_INVALID", "Invalid password format. Please try again.");
    }
    mailCodes.redeem(email, scene, validate_code);
    return hashPassword(password);
  }
}

const notRegistered = () =>
  new Refusal("ACCOUNT_NOT_REGISTER", "The email address has not been registered");

const alreadyRegistered = () =>
  new Refusal("ACCOUNT_REGISTER_FAIL_EMAIL_EXIST", "The email address has been registered");
