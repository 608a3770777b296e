import { z } from "zod";
import type { WaitListForm } from "#app/contract";
import { readEmail } from "../accounts/read-email.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import type { Collection } from "../records/collection.ts";
import { digest } from "../records/digest.ts";

const questionnaire = z.object({
  email: text,
  answers: z.record(text, z.union([text, z.array(text)])),
});

/** @param waiting addresses that joined on the website and have answered nothing yet */
export function waitListOperations(entries: Collection<WaitListForm>, waiting: string[]) {
  return {
    checkEmailWaitList: taking(z.object({ email: text }), (sent) => {
      const email = readEmail(sent.email);
      if (entries.get(digest(email))) return { wait_user: { is_submitted_questions: 1 } };
      return { wait_user: waiting.includes(email) ? { is_submitted_questions: 0 } : null };
    }),

    submitWaitlistQuery: taking(questionnaire, ({ answers, ...sent }) => {
      const email = readEmail(sent.email);
      entries.put(digest(email), { email, answers });
    }),
  } satisfies Partial<Handlers>;
}
