import type { z } from "zod";
import { ACCOUNT_MAX_LEN } from "#app/contract";
import { Refusal } from "../http/refusal.ts";

export function text(value: unknown, name: string): string {
  if (typeof value !== "string" || value === "") throw malformed(name);
  return value;
}

export function optionalText(value: unknown, name: string): string | undefined {
  if (value !== undefined && typeof value !== "string") throw malformed(name);
  return value;
}

/** Not below 0. */
export function optionalNumber(value: unknown, name: string): number | undefined {
  const isNumber = typeof value === "number" && Number.isFinite(value) && value >= 0;
  if (value !== undefined && !isNumber) throw malformed(name);
  return isNumber ? value : undefined;
}

/** A query carries its numbers as texts. */
export function wholeNumber(value: unknown, name: string): number {
  const number = typeof value === "string" && value !== "" ? Number(value) : value;
  if (typeof number !== "number" || !Number.isInteger(number) || number < 0) throw malformed(name);
  return number;
}

/** One of the table's keys: answers what the table holds for it. */
export function choice<Value>(value: unknown, table: Record<string, Value>, name: string): Value {
  const chosen = Object.entries(table).find(([key]) => key === value);
  if (!chosen) throw malformed(name);
  return chosen[1];
}

export function list(value: unknown, name: string): unknown[] {
  if (!Array.isArray(value)) throw malformed(name);
  return value;
}

export function optionalTexts(value: unknown, name: string): string[] | undefined {
  return value === undefined ? undefined : list(value, name).map((item) => text(item, name));
}

export function record(value: unknown, name: string): Partial<Record<string, unknown>> {
  if (typeof value !== "object" || value === null || Array.isArray(value)) throw malformed(name);
  return { ...value };
}

/** What a form sent, as its schema has it. */
export function form<Form>(schema: z.ZodType<Form>, sent: unknown): Form {
  const { data, error } = schema.safeParse(sent);
  if (data === undefined) throw malformed(String(error?.issues[0]?.path[0]));
  return data;
}

/** An address in lower case, as accounts and the wait list keep it. */
export function readEmail(value: unknown): string {
  const email = text(value, "email").trim().toLowerCase();
  if (email.length > ACCOUNT_MAX_LEN || !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) {
    throw new Refusal("EMAIL_INVALID", "Invalid email address");
  }
  return email;
}

export function malformed(name: string): Refusal {
  return new Refusal("ARGUMENT_INVALID", `"${name}" is missing or malformed`);
}
