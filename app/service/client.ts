import { SERVICE_TIMEOUT, SERVICE_URL } from "../settings.ts";
import { LStorage } from "../storage.ts";
import { failWithoutAnswer, readRefusal } from "./refusal.ts";

/** A long text may be given as a blob. */
export type WithBlobs<Fields> = {
  [Name in keyof Fields]: string extends Fields[Name] ? Fields[Name] | Blob : Fields[Name];
};

/** Paths are relative to the service's address and carry their query. */
export function fetchGet<Data>(path: string): Promise<Data> {
  return fetchData("GET", path);
}
export function fetchPost<Data>(path: string, body?: object): Promise<Data> {
  return fetchData("POST", path, body);
}
export function fetchPatch<Data>(path: string, body?: object): Promise<Data> {
  return fetchData("PATCH", path, body);
}

async function fetchData<Data>(method: string, path: string, body?: object): Promise<Data> {
  const response = await fetchService(method, path, body, AbortSignal.timeout(SERVICE_TIMEOUT));
  // An operation that answers nothing may send an empty body.
  return JSON.parse((await response.text().catch(failWithoutAnswer)) || "null");
}

/** Resolves with a successful response only. */
export async function fetchService(
  method: string,
  path: string,
  body?: object,
  signal?: AbortSignal,
): Promise<Response> {
  const headers = new Headers();
  const token = LStorage.getBearer();
  if (token) headers.set("Authorization", `Bearer ${token}`);
  if (body) headers.set("Content-Type", "application/json");
  const response = await fetch(SERVICE_URL + path, {
    method,
    headers,
    body: body && toJson(body),
    signal,
  }).catch(failWithoutAnswer);
  if (!response.ok) throw await readRefusal(response);
  return response;
}

/**
 * Blobs become a part of the text as they are, so megabytes cost the page no time. They may hold no
 * character that JSON escapes.
 */
function toJson(body: object): string | Blob {
  const fields = Object.entries(body).filter(([, value]) => value !== undefined);
  if (!fields.some(([, value]) => value instanceof Blob)) return JSON.stringify(body);
  const parts: BlobPart[] = [];
  for (const [name, value] of fields) {
    const separator = parts.length > 0 ? "," : "{";
    parts.push(`${separator}${JSON.stringify(name)}:`);
    if (value instanceof Blob) parts.push('"', value, '"');
    else parts.push(JSON.stringify(value));
  }
  return new Blob([...parts, "}"]);
}
