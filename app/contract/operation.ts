/** Stands for the types in a row of the table; it carries nothing while the program runs. */
interface Types<Sent, Answer> {
  readonly sent?: Sent;
  readonly answer?: Answer;
}

/** For an operation that takes the first, and answers the second, if anything. */
export const takes = <Sent, Answer = undefined>(): Types<Sent, Answer> => ({});
export const answers = <Answer>(): Types<undefined, Answer> => ({});

/** One request of the application to its web service. */
export interface Operation<Path extends string = string, Sent = unknown, Answer = unknown> {
  readonly method: "GET" | "POST" | "PATCH";
  /** Relative to the service's base address. Its ":name" parts are values that the caller gives. */
  readonly path: Path;
  /** "anyone" needs no signed-in account. */
  readonly access: "anyone" | "account";
  /** "json" is one record, "events" a stream of them, each the data of one event. */
  readonly answer: "json" | "events";
  /** What is sent goes into the query of a GET and into the JSON body of the others. */
  readonly types?: Types<Sent, Answer>;
}

const rowsFor = (access: Operation["access"]) => {
  const row =
    (method: Operation["method"], answer: Operation["answer"]) =>
    <Path extends string, Sent = undefined, Answer = undefined>(
      path: Path,
      types?: Types<Sent, Answer>,
    ): Operation<Path, Sent, Answer> => ({ method, path, access, answer, types });
  return {
    get: row("GET", "json"),
    post: row("POST", "json"),
    patch: row("PATCH", "json"),
    /** A POST that answers with an event stream. */
    stream: row("POST", "events"),
  };
};

export const anyone = rowsFor("anyone");
export const account = rowsFor("account");

/** The names of the ":name" parts of a path: "projectId" for "/projects/:projectId/exports". */
export type PathNames<Path extends string> = Path extends `${infer Part}/${infer Rest}`
  ? PathNames<Part> | PathNames<Rest>
  : Path extends `:${infer Name}`
    ? Name
    : never;

/**
 * Puts the values into a path. They may come from the address bar: each is encoded, and the two
 * names that an address gives a meaning are refused, so that none leads to another operation.
 */
export function fillPath(path: string, values: Readonly<Record<string, string>>): string {
  return path.replace(/:(\w+)/g, (_, name: string) => {
    const value = values[name];
    if (!value || value === "." || value === "..") {
      throw new Error(`"${value ?? ""}" is no value for ":${name}" of "${path}"`);
    }
    return encodeURIComponent(value);
  });
}
