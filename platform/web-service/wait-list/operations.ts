import type { WaitListForm } from "#app/contract";
import { list, readEmail, record, text } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";
import type { Collection } from "../records/collection.ts";
import { digest } from "../records/digest.ts";

/** @param waiting addresses that joined on the website and have answered nothing yet */
export function waitListOperations(entries: Collection<WaitListForm>, waiting: string[]): Handlers {
  return {
    checkEmailWaitList({ sent }) {
      const email = readEmail(sent.email);
      if (entries.get(digest(email))) return { wait_user: { is_submitted_questions: 1 } };
      return { wait_user: waiting.includes(email) ? { is_submitted_questions: 0 } : null };
    },

    submitWaitlistQuery({ sent }) {
      const email = readEmail(sent.email);
      const answers = Object.entries(record(sent.answers, "answers")).map(([question, answer]) => [
        question,
        Array.isArray(answer)
          ? list(answer, question).map((choice) => text(choice, question))
          : text(answer, question),
      ]);
      entries.put(digest(email), { email, answers: Object.fromEntries(answers) });
    },
  };
}
