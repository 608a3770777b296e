import { Refusal } from "../http/refusal.ts";

/** After so many wrong passwords for an address, each further one costs a pause. */
const FREE_TRIES = 5;
const PAUSE = 60_000;

interface Tries {
  wrong: number;
  last: number;
}

/** Slows down whoever guesses passwords. */
export class PasswordTries {
  private readonly tries = new Map<string, Tries>();

  /** Counts a try as wrong until `succeed` is told of it, so that many at once gain nothing. */
  begin(email: string): void {
    const now = Date.now();
    const { wrong, last } = this.tries.get(email) ?? { wrong: 0, last: now };
    if (wrong >= FREE_TRIES && now < last + PAUSE) {
      throw new Refusal("TOO_MANY_REQUESTS", "Too many wrong passwords. Try again later.", 429);
    }
    this.tries.set(email, { wrong: wrong + 1, last: now });
  }

  succeed(email: string): void {
    this.tries.delete(email);
  }
}
