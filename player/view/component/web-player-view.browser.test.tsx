/*
 * Mounts the view in a browser and checks how the player behind it answers to new props and to
 * calls on its handle. Each test starts with show, which draws into a container of its own and
 * returns a way to redraw, a way to close and the handle. Playback is asynchronous, so its effects
 * are polled for, while the results of a redraw are checked at once.
 */
import { createRef } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test, vi } from "vitest";
import { mediaAddress, mediaRequests } from "#testing/browser";
import { type WebPlayerHandle, WebPlayerView, type WebPlayerViewProps } from "../index.ts";

function show(first: WebPlayerViewProps) {
  const place = document.body.appendChild(document.createElement("div"));
  const root = createRoot(place);
  const handle = createRef<WebPlayerHandle>();
  // flushSync commits before it returns, so the handle is there and expectations can follow a
  // redraw directly.
  const draw = (props: WebPlayerViewProps) =>
    flushSync(() => root.render(<WebPlayerView ref={handle} {...props} />));
  const close = () => {
    root.unmount();
    place.remove();
  };
  // Also runs when an expectation fails. A test may have closed the view itself; a second unmount
  // and remove do nothing.
  onTestFinished(close);
  draw(first);
  return { place, draw, close, player: handle.current ?? expect.unreachable("no handle") };
}

test("a film plays, is sought and gives way to another, until the view goes", async () => {
  const tell = { onPlay: vi.fn(), onPause: vi.fn(), onError: vi.fn() };
  const { place, draw, close, player } = show({ src: mediaAddress("film.mp4"), ...tell });
  expect(player.duration).toBeNaN();
  // Outside the range of 0 to 1, which a bare media element answers with an exception. Here it has
  // to read back as 1.
  player.volume = 3;
  expect(player.volume).toBe(1);
  player.volume = 0;

  await player.play();
  expect(tell.onPlay).toHaveBeenCalledOnce();
  // A bare media element throws on NaN. The handle must not, and the seek that follows has to
  // work.
  player.currentTime = Number.NaN;
  player.currentTime = 5;
  // More than 5 shows both that the seek arrived and that the film runs on from there.
  await expect.poll(() => player.currentTime).toBeGreaterThan(5);
  player.pause();
  await expect.poll(() => tell.onPause.mock.calls).toHaveLength(1);

  // The callbacks stay the same, so the one error expected below comes from the new source, and
  // the film before it reported none.
  draw({ src: mediaAddress("film.mp4", { status: 404 }), ...tell });
  expect(player.currentTime).toBe(0);
  await player.play();
  expect(tell.onError.mock.calls).toEqual([
    [{ code: 1004, message: expect.stringContaining("404") }],
  ]);

  // Taken before closing, since the container can't be searched for it afterwards.
  const video = place.querySelector("video");
  close();
  await expect.poll(() => video?.networkState).toBe(HTMLMediaElement.NETWORK_EMPTY);
  // The handle outlives its player: calls and reads then give undefined instead of throwing.
  expect(player.play()).toBeUndefined();
  expect(player.currentTime).toBeUndefined();
});

test("attributes follow their props, and stay with the player where the page gives none", async () => {
  const src = mediaAddress("film.mp4");
  // An undefined muted counts as not given, so the value set through the handle below has to
  // survive the redraw.
  const first = { id: "1:a.b", src, crossOrigin: "", muted: undefined };
  const { place, draw, player } = show({ ...first, poster: "one.png" });
  const onAttribute = vi.fn();
  player.on?.("attribute:change:src", onAttribute);
  player.on?.("attribute:change:crossorigin", onAttribute);
  player.muted = true;
  draw({ ...first, volume: undefined, className: "wide", loop: true });
  expect(player).toMatchObject({ muted: true, poster: "", loop: true, volume: 1 });
  expect(player.crossOrigin).toBe("anonymous");
  expect(place.firstElementChild?.classList).toContain("vesk-player");
  // The source is unchanged, and crossOrigin is still given as "" although it reads back as
  // "anonymous". Neither may count as a change.
  expect(onAttribute).not.toHaveBeenCalled();
  draw({ ...first, src: mediaAddress("film-silent.mp4"), autoPlay: true, currentTime: 5 });
  expect(player.loop).toBe(false);
  // One call for the new source, none for crossorigin.
  expect(onAttribute).toHaveBeenCalledOnce();
  await expect.poll(() => player.currentTime).toBeGreaterThan(5);
});

test("what can't be written changes nothing, and fails nobody", () => {
  const { place, draw, player } = show({ playbackRate: 17 });
  draw({ playbackRate: 18 });
  player.playbackRate = 19;
  // Paused and duration are read-only on a media element, and assigning them in a module would
  // throw. Through the handle it must pass quietly.
  player.paused = false;
  player.duration = 5;
  expect(player).toMatchObject({ playbackRate: 1, paused: true, duration: Number.NaN });
  expect(place.querySelector("video")).not.toBeNull();
});

test("a list of previews asks for nothing before the first is played", async () => {
  const startWorker = vi.spyOn(window, "Worker");
  // The query marks the requests of this test, so that those of others don't count.
  const address = mediaAddress("film.mp4?of-a-list");
  const views = Array.from({ length: 20 }, () => show({ src: address, preload: "none" }));
  // Leaves time for a request that comes too early to show up.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(await mediaRequests("of-a-list")).toEqual([]);
  expect(startWorker).not.toHaveBeenCalled();
  startWorker.mockRestore();
  await views[3]?.player.play();
  expect(await mediaRequests("of-a-list")).not.toEqual([]);
});
