import { expect, test } from "vitest";
import { buildErrorCode, createErrorRecord, ErrorDetails, ErrorTypes } from "./errors.ts";

test.each([
  [ErrorDetails.REMUX_ERROR, "connectTimeout", 404, 302],
  [ErrorDetails.LOAD_ERROR, "", 0, 1000],
  [ErrorDetails.LOAD_ERROR, "FetchError: connectTimeout. status: 404", 404, 1007],
  [ErrorDetails.MANIFEST_LOAD_ERROR, "transTimeout", 200, 1108],
  [ErrorDetails.LOAD_ERROR, "handlingDataError", 200, 1010],
  [ErrorDetails.LOAD_ERROR, "", 206, 1009],
  [ErrorDetails.LOAD_ERROR, "cut off", 206, 1099],
  [ErrorDetails.LEVEL_LOAD_ERROR, "", 404, 1204],
  [ErrorDetails.LEVEL_LOAD_ERROR, "", 418, 1205],
  [ErrorDetails.LEVEL_LOAD_ERROR, "", 503, 1206],
  [ErrorDetails.LEVEL_LOAD_ERROR, "", 302, 1200],
])("the report code of error %i, %j, HTTP %i is %i", (details, reason, status, code) => {
  expect(buildErrorCode(details, reason, status)).toBe(code);
});

test("an error is fatal unless its maker says otherwise", () => {
  const make = (extra: object) =>
    createErrorRecord(ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, "cut off", extra);
  expect(make({ fatal: undefined, url: undefined })).toEqual({
    type: "muxError",
    details: 301,
    code: 0,
    fatal: true,
    reason: "cut off",
  });
  expect(make({ fatal: false, statusCode: 404 })).toMatchObject({ fatal: false, statusCode: 404 });
});
