/*
 * Runs the logger plugin in a real browser and reads what it posts to a collector. The setup
 * points the production collector at a test address and replaces fetch, so each envelope posted
 * there is parsed into one shared list, while other requests still go out. The first test follows
 * the summaries of two sources, the second a summary that is kept in local storage and sent by a
 * later player, the third a full storage. The list, the kept copy and the settings are reset
 * around each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { playerSettings } from "#player/base";
import { fillTelemetrySettings } from "#telemetry";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import { LoggerPlugin } from "./logger-plugin.ts";

const COLLECTOR = "https://logs.test/";
const KEPT = "vesk-player-web-log-temp";

/**
 * The envelope after readEnvelope has unpacked it, with the fields that the tests look at.
 */
interface Envelope {
  url: string;
  text: string;
  common: { identity_package: { user_id: string }; app_package: object; service_name: string };
  logs: { client_increment_id: number; session_id: string; key: string; value: LogValue }[];
}

interface LogValue {
  biz: object;
  extra?: object;
  url_package: object;
}

/**
 * Filled by the fetch mock in order of arrival, so the last entry is the newest envelope.
 */
let sent: Envelope[] = [];

beforeEach(() => {
  sent = [];
  localStorage.removeItem(KEPT);
  playerSettings.logCollectors = { production: COLLECTOR };
  fillTelemetrySettings({ secretQueryNames: ["read"] });
  const { fetch } = window;
  // Requests outside the collector use the fetch saved above; calling window.fetch here would run
  // into the mock again.
  vi.spyOn(window, "fetch").mockImplementation(async (input, init) => {
    if (!String(input).startsWith(COLLECTOR)) return fetch(input, init);
    sent.push(await readEnvelope(String(input), init?.body));
    return new Response();
  });
});

afterEach(() => {
  playerSettings.logCollectors = undefined;
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * The value of a log is JSON inside the JSON of the envelope, so it needs a second parse.
 */
async function readEnvelope(url: string, body: BodyInit | null | undefined): Promise<Envelope> {
  const text = await new Response(body).text();
  const { common, logs } = JSON.parse(text);
  const readLog = (log: {
    stat_package: { custom_stat_event: { key: string; value: string } };
  }) => {
    const { key, value } = log.stat_package.custom_stat_event;
    return { ...log, key, value: JSON.parse(value) };
  };
  return { url, text, common, logs: logs.map(readLog) };
}

const summaries = () =>
  sent.flatMap(({ logs }) => logs.filter(({ key }) => key === "XQ_WEB_SUMMARY"));

test("each source ends with a summary that names the user and no secret", async () => {
  const address = new URL(mediaAddress("film.flv"));
  address.searchParams.set("read", "opens-the-file");
  const { player, plugin } = showPlayer(LoggerPlugin, {
    src: address.href,
    muted: true,
    productName: "a&b",
    bizData: { user_id: 42, secret_key: "s3cret", token: { secretId: "s3cret" }, title: "影片" },
  });
  plugin.appendSummaryField("prefetch", 1);
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0.5);
  // Playing alone sends no summary; the change of source below does.
  expect(summaries()).toEqual([]);
  player.src = mediaAddress("film.mp4");
  await expect.poll(summaries).toHaveLength(1);

  const envelope = sent.at(-1) ?? expect.unreachable();
  expect(envelope.url).toBe(
    `${COLLECTOR}rest/wd/common/log/collect/misc2?v=3.10.24&qpn=${encodeURIComponent("a&b")}`,
  );
  expect(envelope.common).toMatchObject({
    identity_package: { user_id: "42" },
    app_package: { platform: 10, container: "WEB", product_name: "a&b" },
    service_name: "VeskPlayerWeb",
  });
  const [summary] = summaries();
  expect(summary?.value).toMatchObject({
    player_version: player.version,
    extra: { prefetch: 1 },
    biz: { user_id: 42, title: "影片" },
    url_package: { page_type: 2, hostname: location.hostname },
  });
  const texts = sent.map(({ text }) => text).join();
  expect(texts).not.toContain("s3cret");
  expect(texts).not.toContain("opens-the-file");

  // The next one comes with the end of the player, once.
  player.bizData = undefined;
  player.destroy();
  await expect.poll(summaries).toHaveLength(2);
  // Setting bizData to undefined made a new LogBaseInfo, and with it a new session id.
  expect(summaries()[1]?.session_id).not.toBe(summary?.session_id);
  // Any comparison with NaN is false, so a missing first id fails the test instead of passing
  // unnoticed.
  expect(summaries()[1]?.client_increment_id).toBeGreaterThan(summary?.client_increment_id ?? NaN);
});

test("a summary whose page died is sent by a later page", async () => {
  // Date has to move along with the interval, because the reissue compares Date.now() with its
  // last write. setTimeout stays real.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"] });
  const show = () => {
    const shown = showPlayer(LoggerPlugin, { bizData: { title: "影片" } });
    shown.player.src = mediaAddress("film.mp4");
    return shown.player;
  };
  const first = show();
  // Ticks come each second, and a write needs 5000 ms since the start: nothing is kept at 4000,
  // and the tick at 5000 writes.
  vi.advanceTimersByTime(4000);
  expect(localStorage.getItem(KEPT)).toBeNull();
  vi.advanceTimersByTime(2000);
  const kept = localStorage.getItem(KEPT) ?? expect.unreachable("Nothing is kept");
  // The first tick has already dealt with leftovers, so stopping removes the player's own copy.
  first.destroy();
  expect(localStorage.getItem(KEPT)).toBeNull();
  await expect.poll(summaries).toHaveLength(1);

  localStorage.setItem(KEPT, kept);
  const second = show();
  // Its own summary leaves alone what isn't sent yet.
  second.src = mediaAddress("film.ts");
  // No tick has run since the second player started, so stopping for its own summary must not
  // remove the copy. The next second brings the tick that sends it as the third summary.
  expect(localStorage.getItem(KEPT)).toBe(kept);
  vi.advanceTimersByTime(1000);
  await expect.poll(summaries).toHaveLength(3);
  expect(summaries()[2]?.value).toMatchObject({
    biz: { title: "影片" },
    extra: { reissue_log: 1 },
  });
  expect(localStorage.getItem(KEPT)).toBeNull();
});

// There is no expectation here: the test fails if naming the device throws while setItem does.
test("a page names its device also when the storage is full", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { player } = showPlayer(LoggerPlugin);
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("It is full", "QuotaExceededError");
  });
  player.bizData = { device_id: "d-1" };
});
