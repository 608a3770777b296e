import { randomBytes } from "node:crypto";
import type { FederatedLogin } from "#app/contract";
import { digest } from "../records/digest.ts";

export type Provider = FederatedLogin["provider"];

/** What a provider tells about the user who agreed. */
export interface Profile {
  subject: string;
  email: string;
  nickname: string;
}

/** Where an authorization code was sent and for whom; an identity credential has neither. */
export interface Redirect {
  clientId: string;
  address: string;
}

interface Grant {
  provider: Provider;
  visitor: string;
  redirect?: Redirect;
  expires: number;
}

const LIFE = 5 * 60_000;

/** Whom a stand-in provider knows by the secret of a browser's profile. */
function profileOf({ provider, visitor }: Grant): Profile {
  const subject = digest(visitor);
  return provider === "Google"
    ? { subject, email: `visitor-${subject.slice(0, 8)}@example.com`, nickname: "Visitor" }
    : { subject, email: "", nickname: "访客" };
}

/** Codes that the providers' pages gave out, each good once. */
export class OneTimeCodes {
  private readonly grants = new Map<string, Grant>();

  /** @param visitor a secret that only the user's browser knows */
  issue(provider: Provider, visitor: string, redirect?: Redirect): string {
    const code = randomBytes(24).toString("base64url");
    this.grants.set(code, { provider, visitor, redirect, expires: Date.now() + LIFE });
    return code;
  }

  /** The user behind the code, if the code went where the caller says. */
  redeem(code: string, provider: Provider, redirect?: Redirect): Profile | undefined {
    const grant = this.grants.get(code);
    this.grants.delete(code);
    if (grant?.provider !== provider || grant.expires <= Date.now()) return undefined;
    const asAgreed =
      !redirect ||
      (redirect.address === grant.redirect?.address &&
        redirect.clientId === grant.redirect.clientId);
    return asAgreed ? profileOf(grant) : undefined;
  }
}
