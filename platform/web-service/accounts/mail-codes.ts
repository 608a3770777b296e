import { randomInt } from "node:crypto";
import { CODE_LEN, VALID_CODE_LIFE } from "#app/contract";
import type { Collection } from "../records/collection.ts";
import { digest } from "../records/digest.ts";

export interface MailCodeRecord {
  code: string;
  expires: number;
}

/** Codes mailed to prove an address. Each is good once, for its address and scene, until the next one. */
export class MailCodes {
  readonly #records: Collection<MailCodeRecord>;

  constructor(records: Collection<MailCodeRecord>) {
    this.#records = records;
  }

  issue(email: string, scene: string): string {
    const code = String(randomInt(10 ** CODE_LEN)).padStart(CODE_LEN, "0");
    this.#records.put(digest(email, scene), {
      code: digest(email, scene, code),
      expires: Date.now() + VALID_CODE_LIFE,
    });
    return code;
  }

  /** True once for the right code, which is spent by it. */
  redeem(email: string, scene: string, code: string): boolean {
    const id = digest(email, scene);
    const record = this.#records.get(id);
    if (!record || record.expires <= Date.now() || record.code !== digest(email, scene, code)) {
      return false;
    }
    this.#records.delete(id);
    return true;
  }
}
