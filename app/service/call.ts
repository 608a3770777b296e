import {
  type Answer,
  fillPath,
  type OperationName,
  operations,
  type PathValues,
  type Sent,
} from "#app/contract";
import { fetchGet, fetchPatch, fetchPost, type WithBlobs } from "./client.ts";

/** `path` and `sent` are asked for exactly when the operation has them. */
type CallArguments<Name extends OperationName> = ([keyof PathValues<Name>] extends [never]
  ? unknown
  : { path: PathValues<Name> }) &
  ([Sent<Name>] extends [never] ? unknown : { sent: WithBlobs<Sent<Name>> });

interface AnyArguments {
  path?: Readonly<Record<string, string>>;
  sent?: object;
}

/** Calls an operation of the web service; the table of operations says what it takes and answers. */
export function callService<Name extends OperationName>(
  name: Name,
  args: CallArguments<Name>,
): Promise<Answer<Name>>;
export async function callService(
  name: OperationName,
  { path: values = {}, sent }: AnyArguments,
): Promise<unknown> {
  const { method, path } = operations[name];
  const address = fillPath(path, values);
  switch (method) {
    case "GET":
      return fetchGet(address + queryText(sent));
    case "POST":
      return fetchPost(address, sent);
    case "PATCH":
      return fetchPatch(address, sent);
  }
}

/** Leaves out the fields without a value. */
function queryText(fields: object = {}): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(fields)) {
    if (value !== undefined && value !== null && value !== "") query.set(name, String(value));
  }
  return query.size > 0 ? `?${query}` : "";
}
