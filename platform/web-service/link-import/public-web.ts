import { lookup } from "node:dns/promises";
import http, { type IncomingMessage } from "node:http";
import https from "node:https";
import { BlockList, isIP, type LookupFunction } from "node:net";
import { isListed } from "../http/cross-origin.ts";

const MOST_REDIRECTS = 10;

/**
 * Addresses of this machine, of private networks, and of no single machine at all. There is a list for each
 * family: to one with both, an IPv4 address is also the IPv6 address that stands for it.
 */
const closed = { ipv4: new BlockList(), ipv6: new BlockList() };
for (const [network, length] of [
  ["0.0.0.0", 8],
  ["10.0.0.0", 8],
  ["100.64.0.0", 10],
  ["127.0.0.0", 8],
  ["169.254.0.0", 16],
  ["172.16.0.0", 12],
  ["192.0.0.0", 24],
  ["192.168.0.0", 16],
  ["198.18.0.0", 15],
  ["224.0.0.0", 3],
] as const)
  closed.ipv4.addSubnet(network, length, "ipv4");
// Only 2000::/3 is given out, and within it 2002::/16 leads on to any IPv4 address.
for (const [network, length] of [
  ["::", 3],
  ["2002::", 16],
  ["4000::", 2],
  ["8000::", 1],
] as const)
  closed.ipv6.addSubnet(network, length, "ipv6");

function isOpen(address: string): boolean {
  const family = isIP(address) === 6 ? "ipv6" : "ipv4";
  return !closed[family].check(address, family);
}

/**
 * Asks an address of the public web. A link may come from anybody, and its server may lead anywhere:
 * each redirect is checked too, by the address that is really connected to.
 *
 * @param trusted origins in private networks that may be asked all the same, as for `isListed`
 */
export async function askPublicWeb(
  link: URL,
  signal: AbortSignal,
  trusted: ReadonlySet<string> = new Set(),
): Promise<IncomingMessage> {
  let address = link;
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    const answer = await ask(address, signal, isListed(trusted, address.origin));
    const { statusCode = 0, headers } = answer;
    if (statusCode < 300 || statusCode >= 400 || !headers.location) return answer;
    answer.destroy();
    address = new URL(headers.location, address);
  }
  throw new Error(`${link.host} redirects without end`);
}

async function ask(address: URL, signal: AbortSignal, isTrusted: boolean) {
  if (!/^https?:$/.test(address.protocol)) throw new Error(`"${address.protocol}" isn't fetched`);
  const host = address.hostname.replace(/^\[|\]$/g, "");
  // Nothing is looked up for a host that is an address.
  if (!isTrusted && isIP(host) && !isOpen(host)) throw notOnTheWeb(host);
  const { get } = address.protocol === "https:" ? https : http;
  const options = { signal, ...(!isTrusted && { lookup: lookUpOpen }) };
  return new Promise<IncomingMessage>((resolve, reject) => {
    get(address, options, resolve).on("error", reject);
  });
}

const lookUpOpen: LookupFunction = (host, options, done) => {
  lookup(host, { ...options, all: true }).then(
    (found) => {
      const open = found.filter(({ address }) => isOpen(address));
      const [first] = open;
      if (!first) done(notOnTheWeb(host), []);
      else if (options.all) done(null, open);
      else done(null, first.address, first.family);
    },
    (error) => done(error, []),
  );
};

const notOnTheWeb = (host: string) => new Error(`${host} isn't on the public web`);
