import { beforeEach, expect, test, vi } from "vitest";
import type { AccountInfo } from "#app/contract";
import { LStorage } from "../storage.ts";
import { accountInfoAtom, store } from "../store.ts";
import { checkAccount } from "./check-account.ts";

const ann: AccountInfo = {
  id: "1",
  email: "ann@example.org",
  nickname: "Ann",
  head_url: "",
  user_preferences: {},
};
const held = () => store.get(accountInfoAtom);

beforeEach(() => {
  LStorage.setBearer("token");
  store.set(accountInfoAtom, ann);
});

/** Lets the service answer while the page does something else. */
async function check(answer: () => Response, meanwhile = () => {}) {
  vi.stubGlobal("fetch", async () => {
    meanwhile();
    return answer();
  });
  await checkAccount().catch(() => {});
}

test("the service's answer is kept, unless the page has changed the account since it asked", async () => {
  const renamed = { ...ann, nickname: "Anna" };
  await check(() => Response.json(renamed));
  expect(held()).toEqual(renamed);

  const changed = { ...ann, user_preferences: { fillerwords: ["um"] } };
  await check(
    () => Response.json(ann),
    () => store.set(accountInfoAtom, changed),
  );
  expect(held()).toEqual(changed);

  const before = held();
  await check(() => Response.json(changed));
  expect(held()).toBe(before);
});

test("only a refusal of the current token signs out", async () => {
  const refusal = () => Response.json({ detail: { code: "TOKEN_INVALID" } }, { status: 401 });
  await check(() => Response.error());
  await check(() => new Response("Bad gateway", { status: 502 }));
  await check(() => Response.json({ detail: { code: "SERVICE_FAILED" } }, { status: 500 }));
  await check(refusal, () => LStorage.setBearer("of a new sign-in"));
  expect(held()).toEqual(ann);

  await check(refusal);
  expect(held()).toBeNull();
});
