/*
 * Checks what `probe` tells of files that are easy to misjudge: turned, stretched, moving, cut, or
 * sound with a cover. Most files are made by ffmpeg on the spot, and the photo is put together
 * byte by byte. The expected sizes are those after turning and stretching, not the stored ones.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeClip, makeMedia } from "#testing";
import { probe } from "./probe.ts";

/**
 * Arguments for an input, one second of plain red; each test adds its own output options behind
 * them.
 */
const second = ["-f", "lavfi", "-i", "color=red:s=640x360:r=25:d=1"];

test("a film has the size, rate and colours that browsers show", async () => {
  const film = ["-i", await makeClip("film-silent.mp4"), "-c", "copy"];
  const turned = await makeMedia("turned.mp4", [...film, "-metadata:s:v", "rotate=90"]);
  // The quarter turn swaps width and height.
  expect(await probe(turned)).toMatchObject({
    duration: 10,
    channels: 0,
    picture: { width: 360, height: 640, frameRate: 25, colours: "bt601", isHighRange: false },
  });
  const tags = ["-colorspace", "bt2020nc", "-color_trc", "arib-std-b67"];
  const wide = await makeMedia("wide.mp4", [...second, "-vf", "setsar=4/3", ...tags]);
  // Pixels of 4:3 widen the picture: 640 * 4 / 3 is 853.3, rounded to 853, and the height stays.
  // The HLG transfer is what makes it high range.
  expect((await probe(wide)).picture).toMatchObject({
    width: 853,
    height: 360,
    colours: "auto",
    isHighRange: true,
  });
  expect(await probe(await makeClip("tone.m4a"))).toMatchObject({
    channels: 1,
    picture: undefined,
  });
});

test("a photo stands as its camera was held", async () => {
  const photo = readFileSync(await makeClip("picture.jpg"));
  // One entry of the camera's notes: orientation 6, a quarter turn.
  const notes = Buffer.from(
    "Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0\0\0\0\0",
    "latin1",
  );
  // The length of a JPEG segment counts its own two bytes, hence the 2. It is written into the low
  // byte alone, so the notes have to stay below 254 bytes.
  const head = Buffer.from([0xff, 0xe1, 0, notes.length + 2]);
  const folder = mkdtempSync(join(tmpdir(), "probe-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // Stored files have names without an ending.
  const path = join(folder, "photo");
  // A JPEG has to open with its two-byte start marker, so the notes go right behind that.
  writeFileSync(path, Buffer.concat([photo.subarray(0, 2), head, notes, photo.subarray(2)]));
  expect((await probe(path)).picture).toMatchObject({ width: 360, height: 640, frameRate: 0 });
});

test("a PNG file that moves can be used as a picture", async () => {
  const moving = await makeMedia("moving.apng", [...second, "-frames:v", "3"]);
  expect((await probe(moving)).picture).toMatchObject({ width: 640, height: 360 });
});

test("a sound with a cover is only heard", async () => {
  const cover = ["-i", await makeClip("picture.png"), "-disposition:v", "attached_pic"];
  const tracks = ["-map", "0:a", "-map", "1:v", "-c", "copy", "-f", "mp4"];
  const song = await makeMedia("song.m4a", ["-i", await makeClip("tone.m4a"), ...cover, ...tracks]);
  // The cover is left out of the codecs too, so only the sound's remains.
  expect(await probe(song)).toMatchObject({ channels: 1, picture: undefined, codecs: ["aac"] });
});

test("the pictures of a film begin with the first one that can be shown by itself", async () => {
  // `-copyinkf` keeps the pictures before the first key picture, which copying would otherwise
  // drop. They can't be decoded by themselves, so the first usable one comes 0.7 s after the cut,
  // at second 1 of the clip.
  const cut = ["-i", await makeClip("film.mp4"), "-ss", "0.3", "-c", "copy", "-copyinkf"];
  const { firstPicture } = await probe(await makeMedia("cut-anywhere.mkv", cut));
  expect(firstPicture).toBeCloseTo(0.7, 1);
});
