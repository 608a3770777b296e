import { expect, onTestFinished, test, vi } from "vitest";
import { KEvents } from "#player/base";
import { PlayerContext } from "../owner/player-context.ts";

test("whoever asks for each picture is told once of each, also while a canvas takes turns with the element", () => {
  const video = document.createElement("video");
  const asked = new Set<number>();
  vi.spyOn(video, "requestVideoFrameCallback").mockImplementation(() => {
    asked.add(asked.size + 1);
    return asked.size;
  });
  vi.spyOn(video, "cancelVideoFrameCallback").mockImplementation((id) => void asked.delete(id));
  const context = new PlayerContext({ webWorker: false }, video);
  onTestFinished(() => context.destroy());
  const onPicture = vi.fn(() => void context.vf.requestVideoFrameCallback(onPicture));
  onPicture();
  const picture = { width: 2, height: 2, mediaTime: 0, yuvBufLen: 0 };
  for (let presentedFrames = 1; presentedFrames <= 3; presentedFrames++)
    context.evt.emit(KEvents.RENDERER_DRAW, {
      ...picture,
      presentedFrames,
      presentationTime: 0,
      expectedDisplayTime: 0,
    });
  expect(onPicture).toHaveBeenCalledTimes(4);
  expect(asked.size).toBe(1);
});
