/*
 * Gathers all that the stock offers into one map from a file's name to the function that makes it.
 * The lists are put together when the module loads, but drawing, synthesis and copying wait until
 * a maker is called with a path. Names are built from ids, and in a map a repeated name replaces
 * the one before, so ids have to be unique within their kind.
 */
import { copyFile } from "node:fs/promises";
import emojiWords from "emojilib";
import { fontFileOf, fonts } from "./fonts.ts";
import { views } from "./landscapes.ts";
import { music } from "./music.ts";
import {
  type Photo,
  type Video,
  writeCover,
  writeEmoji,
  writePhoto,
  writeVideo,
} from "./pictures.ts";
import { soundEffects } from "./sound-effects.ts";
import type { MakeFile } from "./stock.ts";
import { LOUDNESS, writeSound } from "./write-sound.ts";

/** Some stand upright, for films that do. */
export const photos: Photo[] = views.map((view, index) =>
  index % 4 === 2 ? { ...view, width: 1200, height: 1600 } : { ...view, width: 1800, height: 1200 },
);
export const videos: Video[] = views
  .filter((_, index) => index % 4 === 1 || index % 4 === 2)
  .map((view, index) => {
    // The index counts what the filter left, not the views: the fifth video, made from the view at
    // index 9, is the first to stand upright.
    const size = index % 5 === 4 ? { width: 720, height: 1280 } : { width: 1280, height: 720 };
    return { ...view, ...size, duration: 8 };
  });
/**
 * Array.from goes by whole code points, not by halves of surrogate pairs. An emoji of several gets
 * them joined, as in "2764-fe0f".
 */
export const emojis = Object.entries(emojiWords).map(([emoji, words]) => ({
  /** Its characters by their numbers, as in "1f600". */
  id: Array.from(emoji, (character) => character.codePointAt(0)?.toString(16)).join("-"),
  emoji,
  words,
}));
/** Of a photo's own size. */
const PREVIEW = 0.25;

/** The names of the files, each with what makes it. */
export const stockFiles: ReadonlyMap<string, MakeFile> = new Map<string, MakeFile>([
  ...music.flatMap(({ id, duration, hue, notes }): [string, MakeFile][] => [
    [
      `music/${id}.m4a`,
      (path, signal) =>
        writeSound(path, { duration, loudness: LOUDNESS.music, notes: notes() }, signal),
    ],
    [`music/${id}.jpg`, (path) => writeCover(path, hue)],
  ]),
  ...soundEffects.map(({ id, duration, sound }): [string, MakeFile] => {
    // One note that fills the whole file. This array can be read again whenever the file is made,
    // while a piece of music needs a fresh generator inside its maker.
    const notes = [{ name: id, start: 0, length: duration, loudness: 1, sound }];
    const effect = { duration, loudness: LOUDNESS.effect, notes };
    return [`sounds/${id}.m4a`, (path, signal) => writeSound(path, effect, signal)];
  }),
  ...photos.flatMap((photo): [string, MakeFile][] => [
    [`photos/${photo.id}.jpg`, (path) => writePhoto(path, photo)],
    [`photos/${photo.id}-small.jpg`, (path) => writePhoto(path, photo, PREVIEW)],
  ]),
  ...videos.flatMap((video): [string, MakeFile][] => [
    [`videos/${video.id}.mp4`, (path, signal) => writeVideo(path, video, signal)],
    [`videos/${video.id}.jpg`, (path) => writePhoto(path, video, PREVIEW)],
  ]),
  ...emojis.map(({ id, emoji }): [string, MakeFile] => [
    `emojis/${id}.png`,
    (path) => writeEmoji(path, emoji),
  ]),
  ...fonts.map(({ id }): [string, MakeFile] => [
    `fonts/${id}.woff2`,
    (path) => copyFile(fontFileOf(id) ?? "", path),
  ]),
]);
