import type { Answer, OperationName, PathValues, Received } from "#app/contract";
import type { Account } from "../accounts/accounts.ts";

/** One request for an operation, as its handler sees it. */
interface Call<Name extends OperationName> {
  /** The query of a GET, the JSON body of the others. Nothing in it is checked yet. */
  sent: Received<Name>;
  /** The values of the path's ":name" parts. */
  path: PathValues<Name>;
  /** The signed-in account. Operations that anyone may call have none and are refused here. */
  account(): Account;
  /** The service's own address, to build addresses that the page can open. */
  origin: string;
}

/** An operation that streams events answers them one by one, the others a single record. */
export type Handler<Name extends OperationName> = (
  call: Call<Name>,
) => Answered<Name> | Promise<Answered<Name>>;

type Answered<Name extends OperationName> = Answer<Name> | AsyncIterable<Answer<Name>>;

/** The operations that are offered here, by name. */
export type Handlers = { [Name in OperationName]?: Handler<Name> };
