/*
 * Runs WebPlayer in a real browser against served media and checks what a page can observe:
 * events, styles, requests and playback state. Tests usually get their player from createPlayer,
 * which also books its cleanup, while spies on prototypes last until the end of their test.
 * Loading, playing and restyling finish in later tasks, so those results are polled, whereas plain
 * expectations mark what must already hold. Listeners and spies go in just before the step they
 * observe, so that earlier calls aren't counted. The order of the tests matters too: one
 * fullscreen check needs a page that nobody has clicked yet.
 */
import { afterEach, expect, inject, onTestFinished, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { Logger } from "#logging";
import { playerSettings } from "#player/base";
import { VeskPlayerKernel } from "#player/kernel";
import { liveFolder, mediaAddress, mediaRequests, withFaults } from "#testing/browser";
import { WebPlayer, type WebPlayerOptions } from "./index.ts";
import { PlayerPlugin } from "./plugin/player-plugin.ts";

// Spies sit on shared prototypes such as HTMLMediaElement's, so one that stayed would change every
// later player.
afterEach(() => {
  vi.restoreAllMocks();
});

function createContainer(style = "width: 320px; height: 180px"): HTMLElement {
  const container = document.body.appendChild(document.createElement("div"));
  container.style.cssText = style;
  onTestFinished(() => container.remove());
  return container;
}

/**
 * The default container is made, and its removal booked, before the player's. Finish hooks run in
 * reverse, so the player is destroyed while its container is still in the page. Tests that destroy
 * their player themselves thus cause a second destroy(), which must do no harm.
 */
function createPlayer(options: WebPlayerOptions = {}, container = createContainer()) {
  const player = new WebPlayer(container, options);
  onTestFinished(() => player.destroy());
  return { player, container };
}

/**
 * The player emits errors from a timer without delay. A timer set afterwards with the same delay
 * fires later, so awaiting this lets a pending error out first.
 */
const nextTask = () => new Promise((resolve) => setTimeout(resolve));

test("a missing container is an error for whoever listens right after", async () => {
  // Built without createPlayer, as the container is a selector that matches nothing. The
  // constructor then returns early, without layers or playback, and later calls must cope with
  // that.
  const player = new WebPlayer("#nowhere", { src: "film.mp4" });
  const onError = vi.fn();
  player.on("error", onError);
  await nextTask();
  const error = { code: 10000, message: "container not found.#nowhere" };
  expect(onError).toHaveBeenCalledExactlyOnceWith(error);
  expect(() => player.createSubContainer()).toThrow("no parent found");
  player.destroy();
});

test("plugins are registered for all players; one that fails harms neither them nor the player", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const calls: unknown[][] = [];
  const define = (name: string, version: string, isSupported?: boolean) =>
    class extends PlayerPlugin {
      static readonly label = name;
      static readonly version = version;
      static readonly isSupported = isSupported;
      getLabel = () => name;
      /**
       * The last entry tells whether "b" has an instance yet. It is true even for "a", which is
       * installed first: all instances exist before the first beforeInstall runs.
       */
      override beforeInstall(player: WebPlayer, options?: object) {
        calls.push([name, version, options, player.getPluginInstance("b") !== undefined]);
        // Options are applied through the setters after this hook, so `loop: true` reaches
        // listeners added here. "a" listens before it throws, and is therefore still expected to
        // hear the change and to be uninstalled.
        player.on("attribute:change:loop", () => calls.push([name, "loop"]));
        if (name === "a") throw new Error("a is broken");
      }
      override afterUninstall = () => calls.push([name, "gone"]);
    };
  const NoPlugin = Object.assign(class {}, { label: "e", version: "1" });
  WebPlayer.register(define("b", "1"));
  WebPlayer.register(define("c", "1"));
  WebPlayer.register(define("a", "1"), "prepend");
  // Same label as the first "b": the newer class takes the older one's place instead of moving to
  // the front, hence the expected order a, b.
  WebPlayer.register(define("b", "2"), "prepend");
  WebPlayer.register(define("d", "1", false));
  // @ts-expect-error: pages may be written in plain JavaScript.
  WebPlayer.register(NoPlugin);
  // The registry is shared by all players, so leftovers would be installed in later tests. Being
  // booked before createPlayer, this runs after the player is destroyed.
  onTestFinished(() => ["a", "b", "c", "d", "e"].forEach(WebPlayer.deregister));

  // An object is handed to the plugin, a value such as 7 leaves it installed without options, and
  // false keeps it out.
  const plugins = { a: { size: 1 }, b: 7, c: false };
  const { player } = createPlayer({ plugins, loop: true });
  // `splice(0)` also empties the record, so the check after destroy() sees only what destroy()
  // caused.
  expect(calls.splice(0)).toEqual([
    ["a", "1", { size: 1 }, true],
    ["b", "2", undefined, true],
    ["a", "loop"],
    ["b", "loop"],
  ]);
  player.destroy();
  expect(calls).toEqual([
    ["a", "gone"],
    ["b", "gone"],
  ]);
  expect(player.getAllPlugins()).toEqual([]);
});

test("a film plays by itself, without sound where the browser insists", async () => {
  const play = HTMLMediaElement.prototype.play;
  vi.spyOn(HTMLMediaElement.prototype, "play").mockImplementation(function (
    this: HTMLMediaElement,
  ) {
    // Imitates the autoplay policy: sound is refused with NotAllowedError, muted playback goes
    // ahead. The player has to mute itself to get any further.
    return this.muted
      ? play.call(this)
      : Promise.reject(new DOMException("Touch the page first", "NotAllowedError"));
  });
  const { player, container } = createPlayer({ poster: "one two.png", autoplay: true });
  const poster = container.querySelector<HTMLElement>("[data-xq-role=poster]");
  expect(poster?.style).toMatchObject({
    backgroundImage: 'url("one two.png")',
    backgroundSize: "contain",
  });
  // Only the container's style is touched. The player's MutationObserver notices and draws the
  // poster again, which happens later, hence the poll.
  container.style.objectFit = "fill";
  await expect.poll(() => poster?.style.backgroundSize).toBe("100% 100%");

  player.src = mediaAddress("film.mp4");
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
  expect(player.muted).toBe(true);
  expect(player.videoWidth).toBe(640);
  await expect.poll(() => poster?.style.display).toBe("none");
  expect((await player.screenshot())?.width).toBe(640);

  // The kernel now never answers, so the promise stays open until destroy() settles it. Without
  // that, a page awaiting a picture would hang.
  vi.spyOn(VeskPlayerKernel.prototype, "screenshot").mockImplementation(() => {});
  const picture = player.screenshot();
  player.destroy();
  expect(await picture).toBeUndefined();
  expect(container.querySelector("video")).toBeNull();
});

test("a film that is asked to play at once is loaded once, and keeps the rate of its page", async () => {
  const src = mediaAddress("film.mp4?at-once");
  // Loading resets a media element's playbackRate to its default, so the 2 must be made to outlast
  // it. The query in the address lets this film's requests be counted apart from those of other
  // tests.
  const { player } = createPlayer({ src, preload: "auto", playbackRate: 2 });
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
  expect(player.playbackRate).toBe(2);
  expect(await mediaRequests("at-once")).toHaveLength(1);
});

test("a live feed begins with its default quality, and goes on with the one that is chosen", async () => {
  // Marks the requests of this run, so that a repeated run doesn't count those of an earlier one.
  const run = `${Math.random()}`;
  const multiResolutionPlayUrls = ["low", "high", "top"].map((type) => ({
    type,
    defaultSelect: type === "high",
    urls: [{ url: mediaAddress(`live-flv/film.flv?${run}=${type}`) }],
  }));
  const src = { liveStreamId: "7", multiResolutionPlayUrls };
  const { player } = createPlayer({ config: { src }, muted: true, disableAdaptive: false });
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0.5);
  expect(player.currentLevel).toBe(1);
  player.nextLevel = 0;
  // Keeps the first parameter alone, whatever may follow it: "0.5=high&x=1" becomes "0.5=high".
  // The expected list also proves that "top" is never requested.
  const asked = async () => (await mediaRequests(run)).map(({ query }) => query.split("&")[0]);
  await expect.poll(asked).toEqual([`${run}=high`, `${run}=low`]);
  await expect.poll(() => player.currentLevel).toBe(0);
});

test.each([
  ["tone.mp3", "audio/mpeg"],
  ["speech.wav", "audio/wav"],
  ["film-hevc.mp4", 'video/mp4; codecs="hvc1.1.6.L93.B0"'],
])("%s plays as local data of its type", async (name, type) => {
  // A plain assignment to shared settings, which restoring the mocks doesn't undo. It has to come
  // before the player needs a decoder.
  playerSettings.decoderUrl = `${inject("webService").staticAddress}/decoders/`;
  const data = await (await fetch(mediaAddress(name))).arrayBuffer();
  // An address made for a Blob has no file extension, so the type beside it is what tells the
  // format.
  const { player } = createPlayer({ src: [{ src: new Blob([data]), type }], muted: true });
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0.5);
  expect(player.error).toBeUndefined();
});

test("the picture of another host's film is there where that host was asked for it", async () => {
  const show = async (options: WebPlayerOptions) => {
    const config = { src: mediaAddress("film.mp4"), nativeFirst: true };
    const { player } = createPlayer({ config, preload: "auto", ...options });
    // Waits for a picture to exist; otherwise a missing screenshot could simply mean that nothing
    // was loaded yet.
    await expect.poll(() => player.readyState).toBe(HTMLMediaElement.HAVE_ENOUGH_DATA);
    return player;
  };
  // Without a CORS request, a canvas that has drawn another origin's video can't be read. The
  // kernel reports the failure in its event, while the player's promise resolves to undefined
  // instead of rejecting.
  const unasked = await show({});
  const onAnswer = vi.fn();
  unasked.kernel?.on("screenshot", onAnswer);
  expect(await unasked.screenshot()).toBeUndefined();
  expect(onAnswer).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ errorCode: 702 }));
  const asked = await show({ crossOrigin: "" });
  expect(asked.crossOrigin).toBe("anonymous");
  expect((await asked.screenshot())?.width).toBe(640);
});

test("a film that couldn't be loaded plays once its server is back", async () => {
  const { player } = createPlayer();
  let isServerBack = false;
  // Reads the flag at each call, so the same source leads to a 404 first and to the film later.
  const stream = (address: string) =>
    isServerBack ? address : mediaAddress("film.mp4", { status: 404 });
  player.setPreprocessURL({ stream });
  player.src = mediaAddress("film.mp4");
  const onError = vi.fn();
  player.on("error", onError);
  // Resolves although the load failed, and by then the error has already been emitted.
  await player.play();
  expect(onError).toHaveBeenCalledOnce();
  player.pause();
  isServerBack = true;
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
});

test("another quality that is chosen after a failure plays on, and isn't loaded again", async () => {
  const { player } = createPlayer({ src: mediaAddress("hls-levels/index.m3u8"), muted: true });
  let isServerBack = false;
  const stream = (address: string) => withFaults(address, isServerBack ? {} : { status: 404 });
  player.setPreprocessURL({ stream });
  player.config = {};
  await player.play();
  await expect.poll(() => player.error).toBeDefined();
  isServerBack = true;
  // Set after the failure and still calling the real method, so it counts only the loads that
  // follow.
  const refresh = vi.spyOn(VeskPlayerKernel.prototype, "refresh");
  const isPlaying = new Promise((resolve) => player.once("playing", resolve));
  // There is no play() here: choosing a level must itself bring playback back.
  player.currentLevel = 1;
  await isPlaying;
  player.pause();
  await player.play();
  // One refresh for the choice and the later play() together; a second would mean that the old
  // failure was still remembered.
  expect(refresh).toHaveBeenCalledOnce();
});

test("a live stream loads nothing while it is paused, and goes on at its edge", async () => {
  const src = mediaAddress(`${liveFolder("hls-short")}/index.m3u8`);
  const { player } = createPlayer({ src, muted: true });
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
  // Both spies come after playback has begun, so starting up isn't counted. pause() must stop
  // loading at once, and only the next play() may refresh.
  const stopLoad = vi.spyOn(VeskPlayerKernel.prototype, "stopLoad");
  const refresh = vi.spyOn(VeskPlayerKernel.prototype, "refresh");
  player.pause();
  expect(stopLoad).toHaveBeenCalledOnce();
  expect(refresh).not.toHaveBeenCalled();
  const isPlaying = new Promise((resolve) => player.once("playing", resolve));
  await player.play();
  expect(refresh).toHaveBeenCalledOnce();
  await isPlaying;
});

test("a film that starts by itself can be paused while it loads", async () => {
  // The slow answer leaves time to pause before there is data. Once enough has arrived, autoplay
  // mustn't override the pause.
  const src = mediaAddress("film.mp4", { delay: 300 });
  const { player } = createPlayer({ src, autoplay: true });
  await expect.poll(() => player.paused).toBe(false);
  player.pause();
  await expect.poll(() => player.readyState).toBe(HTMLMediaElement.HAVE_ENOUGH_DATA);
  expect(player.paused).toBe(true);
});

test("a source that gives way to another while it starts neither mutes it nor fails it", async () => {
  const { player } = createPlayer({ src: mediaAddress("film.mp4"), autoplay: true });
  await nextTask();
  const onError = vi.fn();
  player.on("error", onError);
  // Replaced within the same task. Any error of this source is emitted later, and only if it still
  // stands by then. The play() that the change interrupts mustn't be taken for an autoplay refusal
  // either, as that would mute the film.
  player.src = { liveStreamId: "7", playUrls: [{ url: "for host apps only" }] };
  player.src = mediaAddress("film.mp4?again");
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
  expect(player.muted).toBe(false);
  expect(onError).not.toHaveBeenCalled();
});

test("secrets of the page stand in no line of the log", () => {
  const lines: unknown[][] = [];
  const write = (...line: unknown[]) => void lines.push(line);
  vi.spyOn(Logger.prototype, "getLevel").mockReturnValue("e");
  vi.spyOn(Logger.prototype, "i").mockImplementation(write);
  vi.spyOn(Logger.prototype, "v").mockImplementation(write);
  const bizData = { secretId: "hush-1", secret_key: "hush-2", user: "anna" };
  const config = { headers: [{ header: "Authorization", value: "hush-3" }] };
  const logger = { e: write, w: write, i: write, d: write, v: write };
  const { player } = createPlayer({ bizData, config, logger, src: mediaAddress("film.mp4") });
  expect(player.outputLogger).toBe(logger);
  player.bizData = bizData;
  player.config = config;
  const log = JSON.stringify(lines);
  // Proves that the data was logged at all; on an empty log the next check would pass for nothing.
  expect(log).toContain("anna");
  expect(log).not.toContain("hush");
  // Redaction must work on a copy, as the page's own data has to stay whole.
  expect(player.bizData).toEqual({ secretId: "hush-1", secret_key: "hush-2", user: "anna" });
});

test("a container without a height takes the film's shape, once", async () => {
  const container = createContainer("width: 640px");
  const first = new WebPlayer(container, { src: mediaAddress("film.mp4"), preload: "auto" });
  await expect.poll(() => container.clientHeight).toBe(360);
  first.destroy();
  expect(container.clientHeight).toBe(360);
  // A second player in a container that was already shaped must leave it at 360 pixels, not add to
  // it.
  createPlayer({ src: mediaAddress("film.mp4"), preload: "auto" }, container);
  await expect.poll(() => container.clientHeight).toBe(360);

  // Browsers report a ResizeObserver loop as an error event on the window, which no poll of the
  // height would show.
  const onPageError = vi.fn();
  addEventListener("error", onPageError);
  container.style.width = "320px";
  // The film's 640 by 360 at a width of 320 gives 320 * 360 / 640 = 180.
  await expect.poll(() => container.clientHeight).toBe(180);
  removeEventListener("error", onPageError);
  expect(onPageError).not.toHaveBeenCalled();
});

test("a film that is drawn on a canvas follows the shape of its player", async () => {
  playerSettings.decoderUrl = `${inject("webService").staticAddress}/decoders/`;
  const { player, container } = createPlayer({ src: mediaAddress("film-hevc.mp4") });
  player.load();
  await expect.poll(() => player.canvas?.clientWidth).toBe(320);
  container.style.height = "90px";
  // `height` is the canvas's drawing buffer and `clientWidth` its laid-out width: the buffer
  // follows the new height while the box still spans the container.
  await expect.poll(() => player.canvas?.height).toBe(90);
  expect(player.canvas?.clientWidth).toBe(320);
});

// Before any test that clicks, and not tried again: for a while after a click the browser refuses nothing.
test("a player fills the window until it is told, the system intervenes, or it goes", {
  retry: 0,
}, async () => {
  const { player, container } = createPlayer();
  const onChange = vi.fn();
  player.on("fullscreenchange", onChange);
  const style = container.style.cssText;
  player.requestFullscreen("window");
  // The repeated request returns early, so only one event is expected and the style to restore
  // isn't overwritten.
  player.requestFullscreen("window");
  expect(container.style.position).toBe("fixed");
  expect(player.isFullscreen()).toBe(true);
  player.exitFullscreen();
  expect(container.style.cssText).toBe(style);
  expect(onChange.mock.calls.flat()).toEqual([
    { type: "window", isFull: true },
    { type: "window", isFull: false },
  ]);

  // Nobody has clicked: the browser refuses, and the window is given back as well.
  vi.spyOn(console, "error").mockImplementation(() => {});
  player.requestFullscreen("window");
  player.requestFullscreen("system");
  await expect.poll(() => player.isFullscreen()).toBe(false);
  expect(container.style.cssText).toBe(style);

  const button = document.body.appendChild(document.createElement("button"));
  button.onclick = () => player.requestFullscreen();
  await userEvent.click(button);
  await expect.poll(() => player.isFullscreen("system")).toBe(true);
  player.exitFullscreen();
  await expect.poll(() => player.isFullscreen("system")).toBe(false);

  // One over the other, as by the two buttons of the control bar.
  button.onclick = () => {
    player.requestFullscreen("window");
    player.requestFullscreen("system");
  };
  // A real click gives the user activation that the browser demands for its own fullscreen.
  await userEvent.click(button);
  await expect.poll(() => player.isFullscreen("system")).toBe(true);
  player.destroy();
  expect(container.style.cssText).toBe(style);
  expect(document.body.className).not.toContain("scroll");
  // Awaited so that the page has left fullscreen before the next test begins.
  await document.exitFullscreen();
  button.remove();
});

test("a player that goes takes its small window along", async () => {
  const { player } = createPlayer({ src: mediaAddress("film.mp4"), preload: "auto" });
  // The browser refuses picture in picture for a video without metadata, and without a user's
  // click.
  await expect.poll(() => player.readyState).toBe(HTMLMediaElement.HAVE_ENOUGH_DATA);
  const button = document.body.appendChild(document.createElement("button"));
  onTestFinished(() => button.remove());
  button.onclick = () => player.requestPictureInPicture();
  await userEvent.click(button);
  await expect.poll(() => document.pictureInPictureElement).toBe(player.video);
  player.destroy();
  // destroy() doesn't wait for the small window to close, hence the poll.
  await expect.poll(() => document.pictureInPictureElement).toBeNull();
});
