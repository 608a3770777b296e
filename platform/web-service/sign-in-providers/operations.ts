import { z } from "zod";
import type { TokenAnswer } from "#app/contract";
import type { Accounts } from "../accounts/accounts.ts";
import type { Tokens } from "../accounts/tokens.ts";
import { Refusal } from "../http/refusal.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import type { OneTimeCodes, Profile, Provider } from "./one-time-codes.ts";

interface SignInServices {
  accounts: Accounts;
  tokens: Tokens;
  codes: OneTimeCodes;
}

export function providerOperations({ accounts, tokens, codes }: SignInServices) {
  return {
    loginFederated: taking(
      z.object({ provider: z.enum(["Google", "Weixin"]), code: text }),
      ({ provider, code }) => signIn(provider, codes.redeem(code, provider)),
    ),

    loginGoogle: taking(
      z.object({ client_id: text, redirect_uri: text, code: text }),
      ({ client_id: clientId, redirect_uri: address, code }) =>
        signIn("Google", codes.redeem(code, "Google", { clientId, address })),
    ),
  } satisfies Partial<Handlers>;

  function signIn(provider: Provider, profile: Profile | undefined): TokenAnswer {
    if (!profile) {
      throw new Refusal("FEDERATED_LOGIN_FAIL", `${provider} didn't confirm the sign-in`);
    }
    return { access_token: tokens.issue(accountOf(provider, profile)) };
  }

  /** The provider has checked the address, so it leads to an account that has a password too. */
  function accountOf(provider: Provider, { subject, email, nickname }: Profile): string {
    const identity = `${provider}:${subject}`;
    const known = accounts.withIdentity(identity);
    if (known) return known.id;
    // All users of a provider once shared one account. It goes to the first who comes back.
    const shared = accounts.withIdentity(`${provider}:visitor`);
    if (shared) {
      const others = shared.identities.filter((other) => other !== `${provider}:visitor`);
      accounts.update(shared.id, { identities: [...others, identity] });
      return shared.id;
    }
    const sameEmail = accounts.withEmail(email);
    if (!sameEmail) return accounts.create({ email, nickname, identities: [identity] }).id;
    accounts.update(sameEmail.id, { identities: [...sameEmail.identities, identity] });
    return sameEmail.id;
  }
}
