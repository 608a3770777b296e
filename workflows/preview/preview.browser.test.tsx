/*
 * Runs the viewers in a real browser with real media files, and checks what a user would notice:
 * which film plays, where the focus is, what the time display says, and which clicks and keys get
 * through to the page around. Playback takes its time, so states of the film are polled or
 * awaited, while calls of the spies are compared directly after the action that causes them.
 */
import { lazy, Suspense, useState } from "react";
import { beforeAll, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { PlayStatus } from "#app";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { ImagePreviewModal } from "./image-preview-modal.tsx";
import { InlineVideoPreview } from "./inline-video-preview.tsx";
import { PlayerManagerProvider } from "./player-manager.tsx";
import { SimplePlayer } from "./simple-player.tsx";

// The viewers are wider than the test page is by itself.
beforeAll(() => page.viewport(1200, 800));

const button = (name: string) => page.getByRole("button", { name });
/**
 * Looks the elements up anew on each call, in document order.
 */
const videos = () => [...document.querySelectorAll("video")];
const playing = () => videos().map(({ paused }) => !paused);

test("of the films in a list one plays, and it plays on while it is enlarged", async () => {
  const onPlayStatus = vi.fn();
  const onPageKey = vi.fn();
  const onCardClick = vi.fn();
  // Hovered, because the small controls take no pointer while the card isn't pointed at.
  const film = { duration: 10, isHovered: true, onPlayStatus };
  show(
    // biome-ignore lint/a11y: stands for a page that listens to everything.
    <div onKeyDown={onPageKey} onClick={onCardClick}>
      <PlayerManagerProvider>
        <div className="size-80">
          <InlineVideoPreview {...film} src={mediaAddress("film.mp4")} title="First" />
        </div>
        <div className="size-80">
          <InlineVideoPreview {...film} src={mediaAddress("film-silent.mp4")} title="Second" />
        </div>
      </PlayerManagerProvider>
    </div>,
  );
  await userEvent.click(button("Play").first());
  await expect.poll(playing).toEqual([true, false]);
  // The first film's button now reads Pause, so this name fits the second one alone.
  await userEvent.click(button("Play"));
  await expect.poll(playing).toEqual([false, true]);
  // Both clicks found their film paused. The first film was then stopped by the manager and not by
  // a click, so it reports nothing more.
  expect(onPlayStatus.mock.calls).toEqual([["paused"], ["paused"]]);

  const [, second = expect.unreachable()] = videos();
  // On a busy machine the film would be over before the last key is pressed.
  second.playbackRate = 0.1;
  await userEvent.click(button("Full screen").last());
  await expect.element(page.getByRole("dialog", { name: "Second" })).toBeVisible();
  // The time has to move on in the very same element: a video that was mounted anew would start
  // over and lose its place.
  const before = second.currentTime;
  await expect.poll(() => second.currentTime).toBeGreaterThan(before);
  expect(videos()[1]).toBe(second);
  const panel = page.getByRole("dialog").element();
  // More presses than the panel has controls, so the focus comes round to its end. It may rest on
  // the body in between, but on nothing else in the page behind.
  for (let presses = 0; presses < 8; presses++) {
    await userEvent.keyboard("{Tab}");
    const isInside = panel.contains(document.activeElement);
    expect(isInside || document.activeElement === document.body).toBe(true);
  }
  await userEvent.click(button("Pause"));
  await expect.poll(playing).toEqual([false, false]);
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  // The focus returns to the button that opened the view.
  await expect.element(button("Full screen").last()).toHaveFocus();
  expect(onCardClick).not.toHaveBeenCalled();
  expect(onPageKey).not.toHaveBeenCalled();
});

test("a player that is fetched on use knows how long its film is", async () => {
  // React shows it some 300 ms after the first view, when the film has long been loaded.
  const Player = lazy(async () => ({ default: SimplePlayer }));
  // No length is passed in, so the 00:10 can only come from the film itself.
  show(
    <Suspense fallback="Loading">
      <Player className="size-80" src={mediaAddress("film.mp4")} />
    </Suspense>,
  );
  await expect.element(page.getByText("00:10")).toBeVisible();
});

interface PlayerProps {
  onPageClick: () => void;
  onPlayStatus: (status: PlayStatus) => void;
}

/** In a card that opens on a click. */
function Player({ onPageClick, onPlayStatus }: PlayerProps) {
  const [film, choose] = useState("film.mp4");
  return (
    <>
      <button type="button" onClick={() => choose("film-silent.mp4")}>
        Another film
      </button>
      {/* biome-ignore lint/a11y: see above. */}
      <div onClick={onPageClick}>
        <SimplePlayer className="size-80" src={mediaAddress(film)} onPlayStatus={onPlayStatus} />
      </div>
    </>
  );
}

test("a player follows its film, and takes another one from its beginning", async () => {
  const onPlayStatus = vi.fn();
  const onPageClick = vi.fn();
  show(<Player onPageClick={onPageClick} onPlayStatus={onPlayStatus} />);
  await expect.element(page.getByText("00:10")).toBeVisible();
  await userEvent.click(videos()[0] ?? expect.unreachable());
  await expect.element(page.getByText("00:01")).toBeVisible();
  // The same player gets a new address while its film is running: it must fall back to paused and
  // to 00:00.
  await userEvent.click(button("Another film"));
  await expect.element(button("Play")).toBeVisible();
  await expect.element(page.getByText("00:00")).toBeVisible();
  await userEvent.click(button("Play"));
  await userEvent.click(button("Pause"));
  // One entry per click: the picture of the first film, then Play and Pause on the second. The
  // change of film in between adds none.
  expect(onPlayStatus.mock.calls.flat()).toEqual(["paused", "paused", "playing"]);
  expect(onPageClick).not.toHaveBeenCalled();
});

test("a film that can't be played says so, and offers to be played again", async () => {
  show(<SimplePlayer className="size-80" src={mediaAddress("film.mp4", { status: 404 })} />);
  const notice = page.getByText("This video can't be played.");
  // Shown before anything is clicked, since the player preloads its film.
  await expect.element(notice).toBeVisible();
  await userEvent.click(button("Play"));
  // The new attempt shows Pause at first; when it fails as well, the notice is there and the
  // button is back at Play.
  await expect.element(button("Pause")).toBeVisible();
  await expect.element(notice).toBeVisible();
  await expect.element(button("Play")).toBeVisible();
});

test("pictures are looked at one by one, and the page gets no key", async () => {
  const onPageKey = vi.fn();
  const onClose = vi.fn();
  const onStartDownload = vi.fn();
  // Keeps a click made by script on a link from starting a real download or leaving the test page.
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(() => {});
  const pictures = ["picture.png", "picture.jpg"].map((name) => mediaAddress(name));
  // Listens on the document while the event bubbles, so it hears each key press that nothing has
  // stopped on its way up.
  document.addEventListener("keydown", onPageKey);
  show(
    <ImagePreviewModal
      src={pictures[0] ?? ""}
      srcs={pictures}
      title="A cup"
      isShowDownload
      onClose={onClose}
      onStartDownload={onStartDownload}
    />,
  );
  // Labels count from 1, so "Image 2" is the picture at index 1.
  await userEvent.click(button("Image 2"));
  await expect.element(page.getByAltText("A cup")).toHaveAttribute("src", pictures[1]);
  await userEvent.click(button("Download"));
  expect(onStartDownload.mock.calls).toEqual([[pictures[1]]]);
  await userEvent.keyboard("a");
  // Checked before Escape is pressed, so it speaks for the ordinary key only.
  expect(onPageKey).not.toHaveBeenCalled();
  await userEvent.keyboard("{Escape}");
  expect(onClose).toHaveBeenCalledOnce();
  // The document outlives the test, and the listener would stay on it.
  document.removeEventListener("keydown", onPageKey);
});
