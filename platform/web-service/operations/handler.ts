import { z } from "zod";
import type { Answer, OperationName, PathValues, Sent } from "#app/contract";
import type { Account } from "../accounts/accounts.ts";
import { Refusal } from "../http/refusal.ts";

/** One request for an operation, as its handler sees it. */
interface Call<Name extends OperationName> {
  /** The values of the path's ":name" parts. */
  path: PathValues<Name>;
  /** The signed-in account. Operations that anyone may call have none and are refused here. */
  account(): Account;
  /** The service's own address, to build addresses that the page can open. */
  origin: string;
}

/** An operation that streams events answers them one by one, the others a single record. */
type Answered<Name extends OperationName> =
  | Answer<Name>
  | AsyncIterable<Answer<Name>>
  // biome-ignore lint/suspicious/noConfusingVoidType: what answers nothing needs no "return".
  | (undefined extends Answer<Name> ? void : never);

/** `sent` is the query of a GET, the JSON body of the others, and not checked yet: see `taking`. */
export type Handler<Name extends OperationName> = (
  call: Call<Name>,
  sent: unknown,
) => Answered<Name> | Promise<Answered<Name>>;

/** One for each operation. */
export type Handlers = { [Name in OperationName]: Handler<Name> };

/** With all that may be left out. */
type Filled<Value> = { [Name in keyof Value]-?: Filled<Value[Name]> };

/**
 * Whether a form takes what the contract has the page send. Both are compared with all their fields, too: an
 * optional one that has another name here would else pass for one that was left out.
 */
type Fitting<Name extends OperationName, Asked> = [Sent<Name>, Filled<Sent<Name>>] extends [
  Asked,
  Filled<Asked>,
]
  ? unknown
  : "The contract has the page send something else";

/** The handler of an operation that takes something: what was sent in another form is refused. */
export function taking<Name extends OperationName, Form, Asked>(
  form: z.ZodType<Form, Asked> & Fitting<Name, Asked>,
  answer: (sent: Form, call: Call<Name>) => ReturnType<Handler<Name>>,
): Handler<Name> {
  return (call, sent) => {
    const { success, data, error } = form.safeParse(sent);
    if (success) return answer(data, call);
    const [name = "request"] = error.issues[0]?.path ?? [];
    throw malformed(String(name));
  };
}

/** A text that says something. */
export const text = z.string().min(1);

/** A query carries the page's numbers as texts. */
export const wholeNumber: z.ZodType<number, string | number> = z
  .string()
  .regex(/^\d+$/)
  .pipe(z.coerce.number<string>().int());

export function malformed(name: string): Refusal {
  return new Refusal("ARGUMENT_INVALID", `"${name}" is missing or malformed`);
}
