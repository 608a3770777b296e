/*
 * Drives the view through its handle in a real browser, from the first film over seeking and a
 * film that fails to load to unmounting. The handle is taken once and kept, because it looks up
 * the video element at each access.
 */
import { createRef } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { type WebPlayerHandle, WebPlayerView } from "./index.ts";

test("a film plays, is sought and gives way to another, until the view goes", async () => {
  const place = document.body.appendChild(document.createElement("div"));
  const root = createRoot(place);
  const handle = createRef<WebPlayerHandle>();
  const tell = { onPlay: vi.fn(), onPause: vi.fn(), onTimeUpdate: vi.fn() };
  const draw = (src: string) =>
    flushSync(() => root.render(<WebPlayerView ref={handle} src={src} {...tell} />));
  draw(mediaAddress("film.mp4"));
  const player = handle.current ?? expect.unreachable("The view has no handle");
  expect(player.duration).toBeNaN();
  // The handle brings 3 down to 1, where the video element itself would throw.
  player.volume = 3;
  expect(player.volume).toBe(1);
  player.volume = 0;

  await player.play();
  expect(tell.onPlay).toHaveBeenCalledOnce();
  // The handle ignores this value, which the element would refuse with an error.
  player.currentTime = Number.NaN;
  player.currentTime = 5;
  // More than 5 shows that the film plays on from the new position.
  await expect.poll(() => player.currentTime).toBeGreaterThan(5);
  player.pause();
  // The pause event comes in a later task than the call, so it has to be polled for.
  await expect.poll(() => tell.onPause.mock.calls).toHaveLength(1);

  // The missing film makes the element's play() fail. The handle catches that and warns, so the
  // play() awaited below still resolves.
  vi.spyOn(console, "warn").mockImplementationOnce(() => {});
  draw(mediaAddress("film.mp4", { status: 404 }));
  expect(player.currentTime).toBe(0);
  await player.play();

  // Fetched before unmounting, since afterwards the element can't be found in the page.
  const video = place.querySelector("video");
  root.unmount();
  place.remove();
  // On unmounting, the view removes the source and calls load(), which leaves the element without
  // a resource.
  await expect.poll(() => video?.networkState).toBe(HTMLMediaElement.NETWORK_EMPTY);
  // The view's reference is null by now, so the handle answers with its fallback of 0.
  expect(player.currentTime).toBe(0);
});
