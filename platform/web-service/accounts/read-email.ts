import { ACCOUNT_MAX_LEN } from "#app/contract";
import { Refusal } from "../http/refusal.ts";

/** An address in lower case, as accounts and the wait list keep it. */
export function readEmail(value: string): string {
  const email = value.trim().toLowerCase();
  if (email.length > ACCOUNT_MAX_LEN || !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) {
    throw new Refusal("EMAIL_INVALID", "Invalid email address");
  }
  return email;
}
