import type { TokenAnswer } from "#app/contract";
import type { Accounts } from "../accounts/accounts.ts";
import type { Tokens } from "../accounts/tokens.ts";
import { Refusal } from "../http/refusal.ts";
import { text } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";
import type { OneTimeCodes, Profile, Provider } from "./one-time-codes.ts";

interface SignInServices {
  accounts: Accounts;
  tokens: Tokens;
  codes: OneTimeCodes;
}

export function providerOperations({ accounts, tokens, codes }: SignInServices): Handlers {
  return {
    loginFederated({ sent }) {
      const provider = sent.provider;
      if (provider !== "Google" && provider !== "Weixin") {
        throw new Refusal("ARGUMENT_INVALID", "The provider is unknown");
      }
      return signIn(provider, codes.redeem(text(sent.code, "code"), provider));
    },

    loginGoogle({ sent }) {
      const redirect = {
        clientId: text(sent.client_id, "client_id"),
        address: text(sent.redirect_uri, "redirect_uri"),
      };
      return signIn("Google", codes.redeem(text(sent.code, "code"), "Google", redirect));
    },
  };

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
