import { z } from "zod";

export type LogChannel = "protocol 3" | "protocol 2" | "monitor" | "capture";

/** Versions of the event logger and of the player's log upload. */
const versions = ["3.10.45", "3.10.24"];

const logs = z.array(z.looseObject({ client_timestamp: z.number() })).min(1);
const protocol3 = z.object({
  common: z.looseObject({ app_package: z.looseObject({ product_name: z.string() }) }),
  logs,
});
const protocol2 = z.object({ log: z.object({ event: logs }) });

/** What is wrong with a package, or nothing. */
export function judgePackage(
  channel: LogChannel,
  query: URLSearchParams,
  body: string,
): string | undefined {
  if (!versions.includes(query.get("v") ?? "")) return "v is unknown";
  const product = query.get("qpn");
  if (!product) return "qpn is missing";
  let data: unknown;
  try {
    data = JSON.parse(body);
  } catch {
    return "The body is no JSON text";
  }
  if (channel === "protocol 2")
    return protocol2.safeParse(data).success ? undefined : "The package has no events";
  const read = protocol3.safeParse(data);
  if (!read.success) return z.prettifyError(read.error);
  const { product_name } = read.data.common.app_package;
  return product_name === product ? undefined : "product_name isn't that of qpn";
}
