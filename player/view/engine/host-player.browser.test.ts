/*
 * Checks how a player hands its source to a host app's player and when the kernel takes over,
 * using a fake that does little more than hold values and record calls. The user agent is that of
 * a phone because the host's player is tried on mobile only. `createPlayer` registers the fake
 * class first, then makes the player, and the tests emit the host's events by hand.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { TypedEmitter } from "#player/base";
import { mediaAddress } from "#testing/browser";
import { WebPlayer, type WebPlayerOptions } from "../index.ts";
import type { HostPlayer, HostPlayerEvents, HostPlayerOptions } from "./host-player.ts";
import type { HostPlayerSource } from "./sources.ts";

// Before the player is loaded, which reads it once.
vi.hoisted(() =>
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Mozilla/5.0 (Linux; Android 14) Mobile"),
);

class FakeHostPlayer extends TypedEmitter<HostPlayerEvents> implements HostPlayer {
  /**
   * The player makes the instance itself, so the constructor leaves the newest one here for the
   * tests.
   */
  static last: FakeHostPlayer | undefined;

  src: HostPlayerSource = { isLive: false, src: {} };
  readyState = 4;
  seeking = false;
  duration = 60;
  paused = true;
  ended = false;
  /**
   * With this value a fatal error counts as an interruption of playback, and the kernel is asked
   * to play afterwards.
   */
  actionOnReady = "play";
  currentTime = 0;
  readonly loop = false;
  muted = false;
  defaultMuted = false;
  defaultPlaybackRate = 1;
  playbackRate = 1;
  autoplay = false;
  objectFit = "";
  readonly destroy = vi.fn();
  readonly updateUserConfig = vi.fn();

  constructor(
    readonly element: HTMLElement,
    _logger: unknown,
    readonly options: HostPlayerOptions,
  ) {
    super();
    FakeHostPlayer.last = this;
  }

  async play() {
    this.paused = false;
  }

  pause() {
    this.paused = true;
  }

  async screenshot() {
    return undefined;
  }

  isFullscreen = () => false;
  fullScreen() {}
  exitFullScreen() {}
}

function createPlayer(options: WebPlayerOptions) {
  const container = document.body.appendChild(document.createElement("div"));
  // Has to come before the player is made, whose constructor adds the host's element only if a
  // class is there.
  WebPlayer.setPirel(FakeHostPlayer);
  const player = new WebPlayer(container, { muted: true, ...options });
  onTestFinished(() => {
    // The class counts for players made later too, so another test would get the fake.
    WebPlayer.setPirel(undefined);
    player.destroy();
    container.remove();
  });
  return { player, host: FakeHostPlayer.last ?? expect.unreachable("no host player") };
}

test("a host app's own player stands in for the element while it can take the source", async () => {
  const { player, host } = createPlayer({ src: "film.mp4", loop: true, bizData: { user: "anna" } });
  const events: string[] = [];
  for (const event of ["loadedmetadata", "durationchange", "resize", "ended"] as const)
    player.on(event, () => events.push(event));
  const onError = vi.fn();
  player.on("error", onError);
  expect(host.element).toBe(player.pirelDom);
  expect(host.options).toMatchObject({ loop: true, muted: true, objectFit: "contain" });
  // A plain address reaches the host as a list with one entry.
  expect(host.src).toEqual({ isLive: false, src: [{ url: "film.mp4" }] });

  await player.play();
  player.currentTime = 5;
  player.bizData = { user: "bert" };
  expect(host).toMatchObject({ paused: false, currentTime: 5 });
  expect(host.updateUserConfig).toHaveBeenCalledWith({ biz: { user: "bert" } });
  expect(player).toMatchObject({ kernelType: "pirel", paused: false, duration: 60, volume: 1 });
  host.emit("loadedmetadata", {});
  host.emit("resize", { data: { width: 1280, height: 720 } });
  host.emit("ended", {});
  // The host's single "loadedmetadata" becomes two events of the player.
  expect(events).toEqual(["loadedmetadata", "durationchange", "resize", "ended"]);
  expect(player.videoWidth).toBe(1280);
  // This type is not fatal, so the host's player stays; without a code of its own the error gets
  // 0.
  host.emit("error", { data: { type: "network", originalError: { message: "No network" } } });
  await expect.poll(() => onError.mock.calls).toEqual([[{ code: 0, message: "No network" }]]);

  player.src = "live.flv";
  expect(host.src).toMatchObject({ isLive: true });
  // The same instance takes the next source. A blob is nothing it can play, which ends it.
  expect(host.destroy).not.toHaveBeenCalled();
  player.src = new Blob();
  expect(host.destroy).toHaveBeenCalled();
  expect(player.kernelType).toBe("vesk-player-kernel");
});

test("the kernel plays on, for good, where the host app's player breaks", async () => {
  const { player, host } = createPlayer({ src: mediaAddress("film.mp4") });
  host.emit("error", { data: { type: "internal" } });
  expect(host.destroy).toHaveBeenCalled();
  // The test has not called `play`: the film runs because the host was about to play when it
  // broke.
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
  player.src = mediaAddress("film.mp4");
  expect(player.kernelType).toBe("vesk-player-kernel");
});
