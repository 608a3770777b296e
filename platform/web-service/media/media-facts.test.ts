/*
 * Makes small films and pictures with ffmpeg, reads their facts and takes a cover with these. The
 * cover is then decoded, to compare its size or a pixel with what the film was made of. The other
 * cases are files that must fail: broken pictures, and a picture too large to unpack.
 */
import { createCanvas, loadImage } from "@napi-rs/canvas";
import { expect, test } from "vitest";
import { makeClip, makeMedia } from "#testing";
import { readMediaFacts, takeCover } from "./media-facts.ts";
import { probe } from "./probe.ts";

test.each([
  { name: "told", tags: ["-colorspace", "bt709"] },
  { name: "untold", tags: [] },
])(
  "a picture of a film in high definition has its colours, $name or not",
  async ({ name, tags }) => {
    const green = ["-f", "lavfi", "-i", "color=#00a000:s=1280x720:r=25:d=1"];
    // The pixels are converted with bt709, then the mark of it is wiped, so that only the told
    // case names its matrix.
    const written = [
      "-vf",
      "scale=out_color_matrix=bt709,format=yuv420p,setparams=colorspace=unknown",
    ];
    const film = await makeMedia(`green-${name}.mp4`, [...green, ...written, ...tags]);
    const picture = await loadImage(await takeCover(film, await readMediaFacts(film)));
    const context = createCanvas(picture.width, picture.height).getContext("2d");
    context.drawImage(picture, 0, 0);
    const [red = 0, shown = 0, blue = 0] = context.getImageData(9, 9, 1, 1).data;
    // Coding loses a little: green may lie from 153 to 167, red and blue up to 7. Read with bt601
    // instead, green would come out near 188.
    expect(Math.max(red, Math.abs(shown - 0xa0), blue)).toBeLessThan(8);
  },
);

// Pixels twice as wide make 72x64 look like 144x64, and 640 * 64 / 144 = 284.4 gives 284. The
// strip shrinks from 2000 to 1280 lines, where its width would be 1.28, but 2 is the least.
test.each([
  { what: "wide pixels", film: "color=red:s=72x64:r=25:d=0.2,setsar=2", width: 640, height: 284 },
  { what: "a strip", film: "color=red:s=2x2000:r=25:d=0.2", width: 2, height: 1280 },
])("the cover of a film with $what has its shape", async ({ what, film, ...size }) => {
  const pictures = ["-f", "lavfi", "-i", film, "-pix_fmt", "yuv420p"];
  const path = await makeMedia(`${what.replace(" ", "-")}.mp4`, pictures);
  expect(await loadImage(await takeCover(path, await readMediaFacts(path)))).toMatchObject(size);
});

test("a film whose pictures are all broken is refused", async () => {
  const film = ["-i", await makeClip("film.mp4"), "-c", "copy", "-bsf:v", "noise=amount=1"];
  const broken = await makeMedia("broken.mp4", film);
  // Both calls are in one chain, so a refusal by either one passes.
  const cover = readMediaFacts(broken).then((facts) => takeCover(broken, facts));
  await expect(cover).rejects.toMatchObject({ name: "Refusal" });
});

test("a film of one picture and a long sound has a picture at any time", async () => {
  // At 25 pictures a second, 0.04 seconds hold just one, while the sound goes on to 3 seconds.
  const inputs = ["-f", "lavfi", "-i", "color=red:s=64x64:r=25:d=0.04"];
  const sound = ["-f", "lavfi", "-i", "sine=duration=3"];
  const film = await makeMedia("one-picture.mp4", [...inputs, ...sound, "-pix_fmt", "yuv420p"]);
  expect(await loadImage(await takeCover(film, await readMediaFacts(film)))).toMatchObject({
    width: 640,
  });
});

test("a small file that unpacks to more than the memory holds can't be read", async () => {
  // One colour packs into a small file, but 16000 * 16000 are 256 million pixels, about 1 GB at
  // four bytes each.
  const wide = "color=red:s=160x160,format=monob,scale=16000:16000:flags=neighbor";
  const picture = await makeMedia("wide.png", ["-f", "lavfi", "-i", wide, "-frames:v", "1"]);
  await expect(readMediaFacts(picture)).rejects.toThrow();
  expect((await probe(picture)).picture).toBeUndefined();
});
