import { expect, test } from "vitest";
import { ContinuousTimePointAssetIdTableImpl } from "./frame-point-table.ts";

test("a group of clips is looked up by frame points", () => {
  const table = new ContinuousTimePointAssetIdTableImpl(25, [
    { playOutPoint: 170, assetId: "1" },
    { playOutPoint: 220, assetId: "2" },
    { playOutPoint: 120, assetId: "0" },
  ]);
  table.setAssetClipRange("1", { startTime: 10, endTime: 12 });
  table.setAssetClipRange("2", { startTime: 12, endTime: 16 });
  const look = (point: number) => [
    table.getFirstAssetId(point),
    table.getFirstAssetTime(point),
    table.getFirstAssetSpeed(point),
  ];
  expect([table.getInPoint(), table.getOutPoint(), table.averageSpeed]).toEqual([120, 220, 1.5]);
  expect(look(100)).toEqual(["0", 0, 1]);
  expect(look(120)).toEqual(["1", 10, 1]);
  expect(look(195)).toEqual(["2", 14, 2]);
  expect(look(220)).toEqual(["2", 16, 2]); // The end of the group still belongs to it.
  expect(look(221)).toEqual(["0", 0, 1]);
  table.setFirstAssetDuration(15.5);
  expect(look(220)).toEqual(["2", 15.5, 2]);
});

test("still pictures have no source time", () => {
  const table = new ContinuousTimePointAssetIdTableImpl(25, [{ playOutPoint: 50, assetId: "1" }]);
  expect([table.getInPoint(), table.averageSpeed, table.getFirstAssetId(10)]).toEqual([0, 1, "1"]);
});
