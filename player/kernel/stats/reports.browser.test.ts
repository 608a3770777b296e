import { expect, test } from "vitest";
import { createTestPlayer, type TestPlayer } from "#player/testing/kernel-player";
import { mediaAddress } from "#testing/browser";

type Fields = Record<string, unknown>;

function reportsOf({ heard }: TestPlayer, kind: string): Fields[] {
  const reports = heard("report") as { type: string; value: Fields }[];
  return reports.filter(({ type }) => type === kind).map(({ value }) => value);
}

const sumOf = (beacons: Fields[], name: string) =>
  beacons.reduce((sum, beacon) => sum + Number(beacon[name] ?? 0), 0);

test("beacons tell what is new since the one before; together they are the summary", async () => {
  const player = createTestPlayer();
  const { kernel, video } = player;
  kernel.load(mediaAddress("reel.mp4"));
  await video.play();
  await expect.poll(() => reportsOf(player, "heartbeat").length).toBeGreaterThan(0);
  video.currentTime = 50;
  await expect.poll(() => !video.seeking && video.buffered.end(0)).toBeGreaterThan(59.5);
  video.currentTime = 59;
  // The element's event comes a moment after it has ended.
  await expect.poll(() => kernel.getAudienceStat().play_to_end).toBe(1);

  const all = reportsOf(player, "realtimeBeacon");
  // Every ten seconds one comes besides.
  const beacons = all.filter(({ type }) => type !== "normal");
  const summary = kernel.getAudienceStat();
  expect(beacons.map(({ type }) => type)).toEqual(["load", "seek", "end"]);
  expect(beacons.map((beacon) => beacon.first_screen_total_duration)).toEqual([
    0,
    expect.any(Number),
    undefined,
  ]);
  expect(beacons.map((beacon) => beacon.screen_w !== undefined)).toEqual([true, false, false]);
  expect(sumOf(all, "play_duration")).toBeCloseTo(Number(summary.play_duration), -1);
  for (const name of ["seek_cnt", "block_cnt", "mux_v", "pause_cnt", "key_frame_cnt"])
    expect([name, sumOf(all, name)]).toEqual([name, summary[name] ?? 0]);
  expect(summary).toMatchObject({ seek_cnt: 2, play_to_end: 1, core_type: "mse", box: "mp4" });
  expect(Number(summary.traffic)).toBeGreaterThan(1000);
  const [heartbeat] = reportsOf(player, "heartbeat");
  expect(heartbeat).toMatchObject({
    paused: false,
    isLive: false,
    lazyloadMax: expect.any(Number),
  });
  const [media] = reportsOf(player, "mediaInfo");
  expect(media).toMatchObject({ sid: summary.session_id, width: 640, videoCodecType: "h264" });
});

test("buffers that are made anew begin to count anew", async () => {
  const player = createTestPlayer();
  const { kernel, video } = player;
  kernel.load(mediaAddress("film.mp4"));
  await video.play();
  kernel.stopLoad();
  kernel.refresh();
  kernel.stopLoad();
  const counts = reportsOf(player, "realtimeBeacon").map(({ mse_update_cnt }) => mse_update_cnt);
  expect(counts).toEqual([0, expect.any(Number), 0]);
  expect(counts[1]).toBeGreaterThan(0);
});

test("each load is a session of its own, and the last beacon outlives the kernel", async () => {
  const player = createTestPlayer({ retryDelay: 1 });
  const { kernel, video } = player;
  kernel.load(mediaAddress("film.mp4"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  const first = kernel.getAudienceStat();
  kernel.load(mediaAddress("film.mp4", { status: 403 }));
  await expect.poll(() => player.heard("error")).toHaveLength(1);
  const second = kernel.getAudienceStat();
  expect(second).toMatchObject({ reuse: 1, error_code: 1003, load_cnt: 1 });
  expect(second.session_id).not.toBe(first.session_id);
  const failed = reportsOf(player, "download").filter(({ error_code }) => error_code !== 0);
  expect(failed[0]).toMatchObject({ session_id: second.session_id, http_status_code: 403 });
  const count = reportsOf(player, "realtimeBeacon").length;
  kernel.destroy();
  const last = reportsOf(player, "realtimeBeacon").slice(count);
  expect(last).toMatchObject([{ type: "end", session_id: second.session_id }]);
});
