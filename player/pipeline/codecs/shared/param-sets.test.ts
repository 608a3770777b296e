import { expect, test } from "vitest";
import { createParamSets, isParamSetsReady, replaceVps } from "./param-sets.ts";

test("a set counts as changed when any of its bytes does", () => {
  const { vvc } = createParamSets();
  const sets = [[1, 2], [1, 2], [1, 3], [1]].map((data) => ({
    vps_id: 0,
    data: Uint8Array.from(data),
  }));
  expect(sets.map((vps) => replaceVps(vvc, vps))).toEqual([true, false, true, true]);
  expect(vvc.vpsList).toEqual([sets[3]]);
  expect(isParamSetsReady(vvc)).toBe(false);
});

test("units of a qrLC record are enough to configure a decoder", () => {
  const { vvc } = createParamSets();
  expect(isParamSetsReady({ ...vvc, nalus: [{ type: 23, data: new Uint8Array(1) }] })).toBe(true);
  expect(isParamSetsReady({ ...vvc, nalus: [] })).toBe(false);
});
