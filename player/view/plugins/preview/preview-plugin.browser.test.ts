/*
 * Runs the preview plugin in a real player, with tracks given as data addresses so that most cases
 * need no server. It covers loading, clearing with the film, replacing one track by another, and
 * the logging of failures.
 */
import { expect, test, vi } from "vitest";
import { fillTelemetrySettings } from "#telemetry";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import { PreviewPlugin } from "./preview-plugin.ts";

/**
 * Encoding is needed because a bare # in the text would begin the fragment of the address and cut
 * the track short.
 */
const trackOf = (text: string) => `data:text/vtt,${encodeURIComponent(text)}`;
const track = trackOf("WEBVTT\n\n00:00 --> 00:05\nhttps://films.test/a.jpg#xywh=0,0,160,90");

test("thumbnails come with their track and go with the film", async () => {
  const { player, plugin } = showPlayer(PreviewPlugin, { previewUrl: track });
  await expect.poll(() => plugin.hasPreview).toBe(true);
  expect(plugin.getImgByTime(3)).toMatchObject({ url: "https://films.test/a.jpg", w: 160 });
  player.src = "";
  // Not polled: clearing happens within the assignment of src.
  expect(plugin.hasPreview).toBe(false);

  // Of two tracks the later one counts.
  player.previewUrl = trackOf("WEBVTT\n\n00:00 --> 00:05\nhttps://films.test/b.jpg#xywh=0,0,1,1");
  // Set while the first track is still loading, so the result of that one has to be dropped.
  player.previewUrl = track;
  await expect.poll(() => plugin.getImgByTime(3)?.url).toBe("https://films.test/a.jpg");
});

// The second track has a space before WEBVTT, which is enough to be refused.
test.each([
  ["is missing", `${mediaAddress("film.mp4", { status: 404 })}&read=opens-it`, "404"],
  ["is something else", trackOf(" WEBVTT"), "Not webVTT"],
])("a track that %s is logged, and the page hears nothing of it", async (_, previewUrl, reason) => {
  // Makes "read" a secret query name, so its value "opens-it" must not turn up in the log.
  fillTelemetrySettings({ secretQueryNames: ["read"] });
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const { plugin } = showPlayer(PreviewPlugin, { previewUrl });
  await expect.poll(() => log.mock.calls.join()).toContain(reason);
  expect(log.mock.calls.join()).not.toContain("opens-it");
  expect(plugin.hasPreview).toBe(false);
  log.mockRestore();
});
