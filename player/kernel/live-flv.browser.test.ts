/*
 * Plays live FLV streams from a test server and checks how the kernel starts, reconnects, changes
 * quality and ends. Many tests put a NetworkLine between player and server, so that they can
 * break, slow or silence one stream without touching tests that run beside them. What the player
 * did is read from three sides: the video element, the events it sent, and the requests the server
 * counted under a random run mark. Order matters in them: a break or a choice is made only once
 * the stream has reached a known state.
 */
import { vi } from "vitest";
import { testBeside as test } from "#player/testing/kernel-player";
import { NetworkLine } from "#player/testing/network-line";
import { mediaAddress, mediaRequests } from "#testing/browser";

/** A line for each: a browser opens only a few connections to one host. */
const live = (query = "") => new NetworkLine(mediaAddress("")).address(`live-flv/film.flv${query}`);

test("a live stream plays near its edge, and goes on there after a pause", async ({
  expect,
  createTestPlayer,
}) => {
  const run = `run=${Math.random()}`;
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(live(`?${run}`));
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(1);
  // Seconds between the position and the end of the last buffered range: 12 buffered at position
  // 9.5 gives 2.5. It throws while nothing is buffered, so playback must have begun.
  const behind = () => video.buffered.end(video.buffered.length - 1) - video.currentTime;
  expect(video.duration).toBe(Number.POSITIVE_INFINITY);
  // It has been on air for a minute.
  expect(behind()).toBeLessThan(10);
  expect(await mediaRequests(run)).toMatchObject([{ query: `${run}&glenor_spts=-5000` }]);
  video.pause();
  // The limit is worked out once, before the polling starts: 2 seconds behind at first means
  // waiting until it is more than 5. The stream therefore still arrives during the pause.
  await expect.poll(behind).toBeGreaterThan(behind() + 3);
  const paused = behind();
  await video.play();
  // Playing on at normal speed would keep the distance as it is. A drop of more than a second
  // shows that the player moved towards the edge.
  await expect.poll(behind).toBeLessThan(paused - 1);
  expect(heard("error")).toEqual([]);
});

/** Meets the fault once: another address for each run. */
const breaking = (fault: string) => {
  const run = `run=${Math.random()}`;
  return { run, address: live(`?${fault}=60000&times=1&${run}`) };
};

test.for(["cut", "stall"])(
  "a live stream that breaks (%s) is connected again",
  async (fault, { expect, createTestPlayer }) => {
    // Long before its time-out.
    const options = { defaultSpts: -1000, transmissionTimeout: 1e6 };
    const { kernel, video, heard } = createTestPlayer(options);
    const { run, address } = breaking(fault);
    kernel.load(address);
    // A break before the first picture ends this promise, but not the playing.
    video.play().catch(() => undefined);
    // The second request under this mark is the new connection. The position is read only after
    // it, so that a change means playing after the break and not before it.
    await expect.poll(async () => (await mediaRequests(run)).length).toBeGreaterThan(1);
    const before = video.currentTime;
    await expect.poll(() => video.currentTime).not.toBe(before);
    await expect.poll(() => video.paused || video.readyState < 3).toBe(false);
    // As a stream of its own: it doesn't go on with the byte that was reached.
    expect(kernel.getAudienceStat().retry_record).toMatchObject([{ fallback: "flvLiveReload" }]);
    expect(heard("error")).toEqual([]);
  },
);

test("a live stream that has nothing to send for a while keeps its last picture, and goes on", async ({
  expect,
  createTestPlayer,
}) => {
  const line = new NetworkLine(mediaAddress(""));
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(line.address("live-flv/film.flv"));
  await video.play();
  const stop = vi.fn();
  video.addEventListener("emptied", stop);
  // Silent, not closed. The listener above would hear the element being emptied, which is what a
  // reload does to it.
  await line.breakFor(12_000, { isSilent: true });
  // Read after the silence, so that the second of progress below has to come from what arrived
  // later.
  const { currentTime } = video;
  await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 1);
  expect(stop).not.toHaveBeenCalled();
  expect(heard("error")).toEqual([]);
});

test("a live stream that is stopped after it broke isn't connected again", async ({
  expect,
  createTestPlayer,
}) => {
  const line = new NetworkLine(mediaAddress(""));
  const { kernel, video } = createTestPlayer({ defaultSpts: -1000 });
  const run = `run=${Math.random()}`;
  kernel.load(line.address(`live-flv/film.flv?${run}`));
  await video.play();
  await line.change({ isDown: true });
  // Waits until a retry is counted, so that stopLoad() meets a reconnection under way and not a
  // stream that still seems whole.
  await expect.poll(() => kernel.getAudienceStat().retry_cnt).toBeGreaterThan(0);
  kernel.stopLoad();
  // The line works again, so a retry that was still planned would get through within the two
  // seconds that follow.
  await line.change({});
  await new Promise((resolve) => setTimeout(resolve, 2000));
  // A request that was on its way when it was stopped may still arrive, but nobody takes its stream.
  const taken = async () => (await mediaRequests(run)).map(({ sent }) => sent);
  const before = await taken();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await taken()).toEqual(before);
});

test.for([
  ["where it broke off", undefined],
  ["after what its server has no longer", "glenor_spts=-200"],
])(
  "a live stream goes on %s while its buffer plays",
  async ([, laterStart], { expect, createTestPlayer }) => {
    const line = new NetworkLine(mediaAddress(""));
    const asked: string[] = [];
    const stream = (url: string) => {
      // push() returns the new length, which is 1 for the first address only. The address is noted
      // before it is changed, so both cases can expect the same list at the end.
      const isFirst = asked.push(url) === 1;
      // Only a start without a minus sign matches, which is the kind a reconnection asks for. With
      // laterStart it becomes -200, so the server begins after the point where the stream broke
      // off.
      return laterStart && !isFirst ? url.replace(/glenor_spts=\d+/, laterStart) : url;
    };
    const { kernel, video, heard } = createTestPlayer({ preprocessUrl: { stream } });
    kernel.load(line.address("live-flv/film.flv"));
    await video.play();
    // One that begins late goes to the edge first, which is a stop of its own.
    const playedOn = () => {
      // Length of the last played range alone. With ranges 0 to 0.1 and 3 to 3.6 it is 0.6, so the
      // jump to the edge doesn't count as playing.
      const { played } = video;
      const last = played.length - 1;
      return last < 0 ? 0 : played.end(last) - played.start(last);
    };
    await expect.poll(playedOn).toBeGreaterThan(0.5);
    const stop = vi.fn();
    // Added only now, because the stop at the beginning is allowed and would be counted otherwise.
    for (const event of ["emptied", "waiting"]) video.addEventListener(event, stop);
    const end = () => video.buffered.end(video.buffered.length - 1);
    const before = end();
    await line.breakFor(1500);
    await expect.poll(end).toBeGreaterThan(before + 5);
    // A second past the old end of the buffer: the seam between the two connections has been
    // played, not only loaded. A single buffered range then shows that it has no gap.
    await expect.poll(() => video.currentTime).toBeGreaterThan(before + 1);
    expect(video.buffered.length).toBe(1);
    expect(stop).not.toHaveBeenCalled();
    // From the last key picture on.
    expect(asked).toEqual([expect.anything(), expect.stringMatching(/glenor_spts=\d{5,}$/)]);
    expect(heard("error")).toEqual([]);
  },
);

test("a live stream goes on after two breaks in a row", async ({ expect, createTestPlayer }) => {
  const line = new NetworkLine(mediaAddress(""));
  const run = `run=${Math.random()}`;
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(line.address(`live-flv/film.flv?${run}`));
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  const stop = vi.fn();
  video.addEventListener("emptied", stop);
  const before = video.buffered.end(0);
  // It comes back, but not as far as it was.
  await line.breakFor(1000, { isDown: true }, { rate: 2000 });
  // There is no second request at first, so the value is undefined and the polling goes on. The
  // next break must hit a connection that has already delivered something.
  await expect.poll(async () => (await mediaRequests(run)).at(1)?.sent).toBeGreaterThan(0);
  await line.breakFor(200);
  // Measured from the end before the first break, so that the stream has to catch up with the old
  // buffer and pass it.
  await expect.poll(() => video.buffered.end(0)).toBeGreaterThan(before + 5);
  expect(stop).not.toHaveBeenCalled();
  expect(heard("error")).toEqual([]);
});

test.for(["while it is connected again", "before its server breaks off"])(
  "a live stream that is said to be over %s plays to its end",
  async (moment, { expect, createTestPlayer }) => {
    const line = new NetworkLine(mediaAddress(""));
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(line.address("live-flv/film.flv"));
    await video.play();
    const isLate = moment.startsWith("while");
    // Here the end is announced while the stream is whole, so the break that follows has to count
    // as the end and not as a fault. In the other case the player is already retrying when it is
    // told.
    if (!isLate) kernel.liveEnd();
    await line.change({ isDown: true });
    if (isLate) {
      await expect.poll(() => kernel.getAudienceStat().retry_cnt).toBeGreaterThan(0);
      kernel.liveEnd();
      // The server now answers, but has no stream any more. That mustn't turn into an error, since
      // the end was announced before.
      await line.change({ status: 404 });
    }
    // What was buffered at the break has to be played out: with an end at 4.2, the position must
    // be past 3.7 when the video ends.
    const end = video.buffered.end(0);
    await expect.poll(() => video.ended).toBe(true);
    expect(video.currentTime).toBeGreaterThan(end - 0.5);
    expect(heard("error")).toEqual([]);
  },
);

/**
 * Two levels of 800 and 1600. The query is the name of the parameter and the quality its value, so
 * a search for the run finds requests for both, and a search for run=high only those for the
 * second.
 */
const qualities = (query: string) => {
  const representation = ["low", "high"].map((name, index) => ({
    url: live(`?${query}=${name}`),
    bitrate: 800 * (index + 1),
    qualityType: name,
  }));
  return { version: 1, adaptationSet: { representation } };
};

test("who goes back to the quality that plays gets no other one", async ({
  expect,
  createTestPlayer,
}) => {
  const run = `${Math.random()}`;
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  kernel.load(qualities(run));
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  // The second choice comes before the first can take effect, and has to cancel it without a
  // request for the other quality.
  kernel.nextLevel = 1;
  kernel.nextLevel = 0;
  await expect.poll(() => heard("levelSwitchPlaying")).toMatchObject([{ level: 0 }]);
  // There is a key frame every second.
  await new Promise((resolve) => setTimeout(resolve, 1500));
  // The wait above is longer than the distance between key frames, so a switch that was still
  // pending would have shown up as a second request.
  expect(await mediaRequests(run)).toHaveLength(1);
});

test("automatic choice goes to a level that the caller allows", async ({
  expect,
  createTestPlayer,
}) => {
  const { kernel, video, heard } = createTestPlayer({ abrSpeedTest: false });
  kernel.load(qualities("allowed"));
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  const level = 1 - kernel.currentLevel;
  // The only level left to choose from is the one that doesn't play, so the switch can't depend on
  // the measured speed. It still counts as automatic, as the event shows.
  kernel.setAvailableAbrLevels([level]);
  await expect.poll(() => kernel.currentLevel).toBe(level);
  expect(heard("levelSwitching").at(-1)).toMatchObject({ level, auto: true, smooth: true });
});

test("another quality that is chosen while the stream is interrupted is loaded once", async ({
  expect,
  createTestPlayer,
}) => {
  const line = new NetworkLine(mediaAddress(""));
  const { kernel, video, heard } = createTestPlayer({ adaptive: false, defaultSpts: -2000 });
  const run = `${Math.random()}`;
  // Both qualities share one line, so that the break holds up the new one as well as the old.
  const representation = ["low", "high"].map((name, index) => ({
    url: line.address(`live-flv/film.flv?${run}=${name}`),
    bitrate: 800 * (index + 1),
    qualityType: name,
  }));
  kernel.load({ version: 1, adaptationSet: { representation } });
  await video.play();
  await line.change({ isDown: true });
  await expect.poll(() => kernel.getAudienceStat().retry_cnt).toBeGreaterThan(0);
  // Two things now want a connection: the retry and the new choice. They must end in one request
  // for the chosen quality.
  kernel.currentLevel = 1;
  await line.change({});
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  // Longer than what was buffered of the other one.
  await new Promise((resolve) => setTimeout(resolve, 3500));
  expect(await mediaRequests(`${run}=high`)).toHaveLength(1);
  expect(heard("error")).toEqual([]);
});

test("another quality takes over at a key frame, without a stop", async ({
  expect,
  createTestPlayer,
}) => {
  const run = `${Math.random()}`;
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  kernel.load(qualities(run));
  await video.play();
  const reload = vi.fn();
  video.addEventListener("emptied", reload);
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  kernel.nextLevel = 1;
  await expect.poll(() => heard("levelSwitched")).toHaveLength(1);
  // The switch is reported in two steps: levelSwitched comes while the old quality is still on
  // screen, levelSwitchPlaying when the picture has changed. This has to be looked at right after
  // the first.
  expect(heard("levelSwitchPlaying")).toEqual([]);
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  const [low, high] = await mediaRequests(run);
  expect(low?.query).toBe(`${run}=low&glenor_spts=-5000`);
  // The first quality asked for a start relative to the edge. The second asks for a definite
  // position, so that it joins on to what is buffered.
  expect(high?.query).toMatch(/=high&glenor_spts=\d{5,}$/);
  const change = { level: 1, prevLevel: 0, smooth: true };
  expect(heard("levelSwitched")).toMatchObject([change]);
  expect(heard("levelSwitchPlaying")).toMatchObject([change]);
  expect(kernel.currentLevel).toBe(1);
  expect(reload).not.toHaveBeenCalled();
  expect(heard("error")).toEqual([]);
});

test("a live stream that is over, or was never played, doesn't stop the next source", async ({
  expect,
  createTestPlayer,
}) => {
  const { kernel, video, heard } = createTestPlayer({ flvLivePreloadTimeout: 1500 });
  // Searches the report as text, so that the entry is found at whatever depth it sits.
  const endReports = () =>
    heard("report").filter((report) => JSON.stringify(report).includes('"type":"end"'));
  kernel.load(live("?unplayed"));
  // The stream is loaded but never played. Its preload time-out of 1500 runs on while the next
  // source loads, and the wait of 1600 below outlasts it.
  await expect.poll(() => video.readyState).toBeGreaterThan(0);
  kernel.load(mediaAddress("film.flv"));
  await new Promise((resolve) => setTimeout(resolve, 1600));
  expect(endReports()).toEqual([]);

  kernel.load(live("?over"));
  await video.play();
  kernel.liveEnd();
  kernel.load(mediaAddress("film.flv"));
  await video.play();
  // Sent by hand, as a stall in a stream that is over may be taken for its end. The film that
  // plays now mustn't inherit that.
  video.dispatchEvent(new Event("waiting"));
  expect(endReports()).toEqual([]);
  expect(heard("error")).toEqual([]);
});

test("without pictures, only sound is asked for", async ({ expect, createTestPlayer }) => {
  const { kernel, video } = createTestPlayer({ videoEnabled: false });
  kernel.load(live("?alone"));
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  expect((await mediaRequests("?alone"))[0]?.query).toContain("onlyaudio=yes");
  // The element has no picture size when no video track reached it.
  expect(video.videoWidth).toBe(0);
});
