import { expect, type onTestFinished, test } from "vitest";
import { createTestPlayer, testBeside } from "#player/testing/kernel-player";
import { mediaAddress, mediaRequests, publishStream } from "#testing/browser";

function publish(name: string, onFinished: typeof onTestFinished, hasMedia?: boolean) {
  // Nobody else's, nor that of an earlier try.
  const published = publishStream(`${name}-${crypto.randomUUID()}`, hasMedia);
  onFinished(() => published.stop());
  return published;
}

const impatient = { peerConnectionMaxRetry: 1, peerConnectionRetryDelay: 50 };

testBeside(
  "a stream from another peer plays, and again after its connection broke",
  async ({ expect, createTestPlayer, onTestFinished }) => {
    const published = publish("camera", onTestFinished);
    const { kernel, video, heard } = createTestPlayer({ peerConnectionRetryDelay: 100 });
    kernel.load(published.address);
    video.play().catch(() => undefined);
    await expect.poll(() => video.currentTime).toBeGreaterThan(0.2);
    expect(video.videoWidth).toBe(320);
    const first = video.srcObject;
    published.disconnect();
    await expect.poll(() => video.srcObject !== first).toBe(true);
    await expect.poll(() => video.paused).toBe(false);
    const { currentTime } = video;
    await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime);
    expect(heard("error")).toEqual([]);
    const summary = kernel.getAudienceStat();
    expect(summary).toMatchObject({ core_type: "rtc", retry_cnt: 1 });
    video.pause();
    await expect.poll(() => kernel.getAudienceStat().pause_cnt).not.toBe(summary.pause_cnt);
    const played = Number(kernel.getAudienceStat().play_duration);
    await video.play();
    await expect.poll(() => kernel.getAudienceStat().play_duration).toBeGreaterThan(played);
    kernel.destroy();
    expect(video.srcObject).toBeNull();
  },
);

testBeside(
  "a connection that brings nothing is given up for another one",
  async ({ expect, createTestPlayer, onTestFinished }) => {
    const { address } = publish("silence", onTestFinished, false);
    const { kernel } = createTestPlayer({ ...impatient, transmissionTimeout: 200 });
    kernel.load(address);
    await expect.poll(() => kernel.getAudienceStat().retry_cnt).toBe(1);
    const reason = "reason: transmission timeout 200. retry: 1";
    expect(kernel.getAudienceStat().retry_record).toMatchObject([{ message: reason }]);
  },
);

testBeside(
  "what is stopped while it connects is not tried again",
  async ({ expect, createTestPlayer }) => {
    const run = `run=${Math.random()}`;
    const address = `${mediaAddress("stopped.sdp", { status: 403, delay: 4000 })}&${run}`;
    const { kernel, heard } = createTestPlayer(impatient);
    kernel.load(address);
    await expect.poll(() => mediaRequests(run)).toHaveLength(1);
    kernel.stopLoad();
    await expect.poll(async () => (await mediaRequests(run))[0]?.status).toBe(403);
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(await mediaRequests(run)).toHaveLength(1);
    expect(heard("error")).toEqual([]);
  },
);

test.each([
  ["refused", "refused.sdp", { status: 403 }, /status: 403/],
  ["not answered in a way that can be read", "hls-ts/film.mp4", {}, /no sdp/],
])("an offer that is %s is made once more, then given up", async (_, name, faults, reason) => {
  const url = mediaAddress(name, faults);
  const { kernel, heard } = createTestPlayer({ ...impatient, box: "webrtc" });
  for (const count of [1, 2]) {
    kernel.load(url);
    await expect.poll(() => heard("error")).toHaveLength(count);
    const offers = (await mediaRequests(name)).filter(({ method }) => method === "POST");
    expect(offers).toHaveLength(2 * count);
  }
  const [error] = heard("error");
  expect(error).toMatchObject({ details: 17, url, reason: expect.stringMatching(reason) });
});
