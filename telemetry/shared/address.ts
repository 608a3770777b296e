import { telemetrySettings } from "../settings.ts";
import { pageWindow } from "./page-window.ts";
import { type Fields, isRecord } from "./records.ts";

/** Values that are absent belong to names without "=". */
type QueryValues = Record<string, string | undefined | (string | undefined)[]>;

interface SplitAddress {
  page: string;
  params?: QueryValues;
}

/** The page's own address as it may be told: a questionnaire's holds an e-mail address. */
export const pageAddress = () => maskAddresses(pageWindow().location.href);

/** Splits at the last "?"; what stands before it names the page. */
export function splitPageAddress(address = pageAddress()): SplitAddress {
  const at = address.lastIndexOf("?");
  if (at < 0) return { page: address };
  return { page: address.slice(0, at), params: parseQueryText(address.slice(at + 1)) };
}

/** Nothing is decoded. A name that comes again gives the list of its values. */
export function parseQueryText(text: string): QueryValues {
  const values = new Map<string, string | undefined | (string | undefined)[]>();
  for (const part of text.split("&")) {
    const [name = "", value] = part.split("=");
    const former = values.get(name);
    if (!values.has(name)) values.set(name, value);
    else values.set(name, Array.isArray(former) ? [...former, value] : [former, value]);
  }
  return Object.fromEntries(values);
}

/** The address up to a "?" that begins a query. */
export const withoutQuery = (address: string) => address.replace(/\?.*$/s, "");

/** A name for each page: of the first key that its address contains, or by a rule of the caller. */
export type PageMap =
  Readonly<Record<string, string>> | ((address: SplitAddress & { url: string }) => unknown);

interface MappedPage {
  page?: string;
  params?: Fields;
}

/** What a page map says about an address; nothing where it says nothing or fails. */
export function mapPage(map: PageMap | undefined, url: string, split: SplitAddress): MappedPage {
  if (typeof map === "function") {
    try {
      const answer = map({ url, ...split });
      if (typeof answer === "string") return { page: answer || undefined };
      if (!isRecord(answer)) return {};
      const { page, params } = answer;
      return {
        page: typeof page === "string" && page ? page : undefined,
        params: isRecord(params) ? params : undefined,
      };
    } catch {
      return {};
    }
  }
  const address = url || split.page;
  const [, page] = Object.entries(map ?? {}).find(([key]) => address.includes(key)) ?? [];
  return { page: page || undefined };
}

let masked: { names: string; pattern: RegExp } | undefined;

/**
 * Hides the values of secret query names in every address of a text, also where an address is itself
 * percent-encoded in the query of another.
 */
export function maskAddresses(text: string): string {
  const names = telemetrySettings.secretQueryNames.filter(Boolean).join("|");
  if (names === "") return text;
  if (masked?.names !== names) masked = { names, pattern: secretValues(names) };
  return text.replace(masked.pattern, "$1***");
}

function secretValues(names: string): RegExp {
  const before = "[?&]|%(?:25)*(?:3F|26)";
  const value = `(?:[^&#"'<>\\\\\\s%]|%(?!(?:25)*(?:26|23|22)))+`;
  return new RegExp(`((?:${before})(?:${names})(?:=|%(?:25)*3D))${value}`, "gi");
}
