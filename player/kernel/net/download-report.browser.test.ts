import { expect, test } from "vitest";
import { PlaylistType } from "#player/base";
import { mediaAddress } from "#testing/browser";
import { Fragment } from "../source/fragment.ts";
import { buildDownloadReport, DownloadStatus } from "./download-report.ts";
import { type LoaderContext, LoaderStats } from "./request.ts";
import { parseStreamName } from "./stream-name.ts";

test("a download is reported with what the browser knows about it", async () => {
  const url = `${mediaAddress("film.mp4")}?report=${Math.random()}`;
  await (await fetch(url)).arrayBuffer();
  await expect.poll(() => performance.getEntriesByName(url)).toHaveLength(1);
  const frag = Object.assign(new Fragment(), { start: 4, duration: 2, sn: 2 });
  const others = Array.from({ length: 24 }, (_, i) => [`h${i}`, "x"]);
  const responseHeader = { ...Object.fromEntries(others), "X-VQ-Id": ["a", "b"] };
  const stats = Object.assign(new LoaderStats(), { tstart: 5, tfirst: 15, tload: 30, total: 9 });
  const context: LoaderContext = { url, responseType: "arraybuffer", frag, responseHeader };
  const report = buildDownloadReport(DownloadStatus.SUCCESS, context, stats, "hd");
  expect(report).toMatchObject({
    domain: new URL(url).host,
    download_spend_time: 25,
    http_response_time: 10,
    download_size: 9,
    quality_type: "hd",
    error_code: 0,
    resource_type: "",
    slice_play_start_time: 4000,
    slice_play_duration: 2000,
    slice_index: 2,
    protocol: "http/1.1",
    cache: "",
  });
  expect(report.transfer_size).toBeGreaterThan(100_000);
  expect(report.response_header).toHaveLength(20);
  expect(report.response_header?.[0]).toBe("X-VQ-Id: a,b");
});

test("a failure has a code that tells what was asked for", () => {
  const stats = Object.assign(new LoaderStats(), { code: 404, errMessage: "x" });
  const codeOf = (type: LoaderContext["type"]) =>
    buildDownloadReport(DownloadStatus.FAIL, { url: "a", responseType: "text", type }, stats)
      .error_code;
  expect([codeOf(PlaylistType.LEVEL), codeOf("frag")]).toEqual([1204, 1004]);
});

test.each([
  ["https://a.example/live/abc123_hd720.flv?x_1_y", "abc123", "hd720", "abc123_hd720.flv"],
  ["/live/a_b_c.flv", "a_b", "c", "a_b_c.flv"],
  ["/v/_x.flv", "", "x", "_x.flv"],
  ["/_tpl_/one.m3u8", "one", "tpl", "one.m3u8"],
  ["/v/a_sd_b.mp4", "", "sd", "a_sd_b.mp4"],
])("the stream of %s", (address, streamID, transcodingTpl, filename) => {
  expect(parseStreamName(address)).toEqual({ streamID, transcodingTpl, filename });
});
