import { randomInt } from "node:crypto";
import { CODE_LEN, VALID_CODE_LIFE } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import type { Collection } from "../records/collection.ts";
import { digest } from "../records/digest.ts";

export interface MailCodeRecord {
  code: string;
  expires: number;
  triesLeft: number;
}

/** Together they leave whoever guesses fifty tries an hour for a million codes. */
const MOST_TRIES = 5;
const MOST_CODES_AN_HOUR = 10;
const HOUR = 60 * 60_000;

/** Codes mailed to prove an address. Each is good once, for its address and scene, until the next one. */
export class MailCodes {
  /** When each address got its latest codes. */
  private readonly issued = new Map<string, number[]>();

  constructor(private readonly records: Collection<MailCodeRecord>) {}

  issue(email: string, scene: string): string {
    const id = digest(email, scene);
    const now = Date.now();
    const issued = (this.issued.get(id) ?? []).filter((time) => time > now - HOUR);
    if (issued.length >= MOST_CODES_AN_HOUR) {
      throw new Refusal("TOO_MANY_REQUESTS", "Too many codes were sent to this address", 429);
    }
    this.issued.set(id, [...issued, now]);

    this.records.deleteAll(({ expires }) => expires <= now);
    const code = String(randomInt(10 ** CODE_LEN)).padStart(CODE_LEN, "0");
    this.records.put(id, {
      code: digest(email, scene, code),
      expires: now + VALID_CODE_LIFE,
      triesLeft: MOST_TRIES,
    });
    return code;
  }

  /** Spends the right code. After too many wrong ones nothing is right until the next mail. */
  redeem(email: string, scene: string, code: string): void {
    const id = digest(email, scene);
    const record = this.records.get(id);
    if (!record || record.expires <= Date.now()) throw incorrect();
    if (record.triesLeft > 0 && record.code === digest(email, scene, code)) {
      this.records.delete(id);
      return;
    }
    const triesLeft = Math.max(0, record.triesLeft - 1);
    this.records.put(id, { ...record, triesLeft });
    throw triesLeft > 0 ? incorrect() : tooManyTries();
  }
}

const incorrect = () => new Refusal("VALID_CODE_INCORRECT", "Your verification code is incorrect");

const tooManyTries = () =>
  new Refusal("TOO_MANY_REQUESTS", "Too many wrong codes. Please request a new one.", 429);
