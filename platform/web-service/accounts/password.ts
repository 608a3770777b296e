import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from "node:crypto";

/** The cost travels with each hash, so it can rise without locking anybody out. */
const COST = 2 ** 15;

function derive(password: string, salt: Buffer, N: number): Promise<Buffer> {
  const options: ScryptOptions = { N, r: 8, p: 1, maxmem: 256 * N * 8 };
  return new Promise((resolve, reject) =>
    scrypt(password, salt, 32, options, (error, key) => (error ? reject(error) : resolve(key))),
  );
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, COST);
  return ["scrypt", COST, salt.toString("base64"), key.toString("base64")].join(":");
}

export async function isPassword(password: string, hash: string): Promise<boolean> {
  const [, N = "", salt = "", key = ""] = hash.split(":");
  const expected = Buffer.from(key, "base64");
  return timingSafeEqual(expected, await derive(password, Buffer.from(salt, "base64"), Number(N)));
}
