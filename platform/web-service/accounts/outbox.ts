import { randomUUID } from "node:crypto";
import { mkdirSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { writeWhole } from "../records/write-whole.ts";

export interface Mail {
  to: string;
  subject: string;
  text: string;
}

/** Stands for the mail service: each mail becomes a text file, to be read as a user reads mail. */
export class Outbox {
  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true });
  }

  send({ to, subject, text }: Mail): void {
    const sent = new Date().toISOString();
    // The names sort by time; the address is there for the eye only.
    const name = [
      sent.replaceAll(":", "-"),
      to.replace(/[^\w.@+-]/g, "_").slice(0, 80),
      randomUUID().slice(0, 8),
    ];
    writeWhole(
      join(this.folder, `${name.join(" ")}.txt`),
      `To: ${to}\nSubject: ${subject}\nDate: ${sent}\n\n${text}\n`,
    );
  }

  /** Every mail, the newest last. */
  mails(): Mail[] {
    return readdirSync(this.folder)
      .filter((name) => name.endsWith(".txt"))
      .sort()
      .map((name) => {
        const [head = "", ...text] = readFileSync(join(this.folder, name), "utf8").split("\n\n");
        const [, to = "", subject = ""] = /^To: (.*)\nSubject: (.*)/.exec(head) ?? [];
        return { to, subject, text: text.join("\n\n").trimEnd() };
      });
  }
}
