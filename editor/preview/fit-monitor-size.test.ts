import { expect, test } from "vitest";
import { fitMonitorSize } from "./fit-monitor-size.ts";

test.each([
  // The shape of the area decides which side is the limit.
  [{ width: 1000, height: 600 }, [9, 16], { width: 324, height: 576 }],
  [{ width: 1000, height: 600 }, [16, 9], { width: 976, height: 549 }],
  // 1576 by 886.5: two pairs that keep the ratio are equally near, and the wider one is taken.
  [{ width: 1600, height: 900 }, [16, 9], { width: 1577, height: 887 }],
  // No pair of whole numbers is near enough.
  [{ width: 229, height: 900 }, [16, 9], { width: 205, height: 115 }],
  [null, [16, 9], { width: 800, height: 600 }],
  [{ width: 1000, height: 600 }, [0, 0], { width: 800, height: 600 }],
])("an area of %o shows %o in %o", (area, [num, den], size) => {
  expect(fitMonitorSize(area, { num, den })).toEqual(size);
});
