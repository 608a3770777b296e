import { expect, test } from "vitest";
import { mediaAddress } from "#testing/browser";
import { NativeImage, WebglImage } from "./native-image.ts";

test("a picture is made from the bytes of a file, not from others", async () => {
  const file = await fetch(mediaAddress("picture.png"));
  const { width, height, isVideoElement } = await NativeImage.createFromBytes(await file.bytes());
  expect({ width, height, isVideoElement }).toEqual({
    width: 640,
    height: 360,
    isVideoElement: false,
  });
  await expect(NativeImage.createFromBytes(new Uint8Array(9))).rejects.toThrow("no picture");
});

test("a film without a picture yet can't be decoded", () => {
  const error = {
    category: "tvd",
    code: 10,
    message: expect.stringContaining("invalid size: 0x0"),
  };
  expect(() => WebglImage.FromSource(document.createElement("video"))).toThrow(
    expect.objectContaining(error),
  );
});
