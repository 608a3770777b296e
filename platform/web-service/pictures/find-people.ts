import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import cv from "@techstark/opencv-js";
import { cutByColours, hold, maskWhere } from "./open-cv.ts";

const MODEL = "@mediapipe/selfie_segmentation/selfie_segmentation.tflite";
/** Of the pictures that the model takes, in pixels. */
const SIDE = 256;

/** How sure the model is that a pixel belongs to somebody, 0 to 1. */
const SURE = 0.9;
const UNSURE = 0.1;
/** Colours don't change these any more. */
const CERTAIN = 0.95;
const RULED_OUT = 0.05;

/** The middle parts of a picture that the model looks at more closely, in parts of its sides. */
const closerLooks = [0.8, 0.65, 0.5];
/** Where such a part begins, of the height above and below it: most people and things stand rather low. */
const ABOVE = 0.7;
/** How much it may be unsure of beside what it is sure of. With little doubt, somebody is there for certain. */
const MOST_DOUBT = 0.5;
const LITTLE_DOUBT = 0.25;
/** Of what it looks at: whoever is smaller only stands by. */
const SMALLEST = 0.1;
/** How much of the outline of a closer look may lie on somebody. Else it cuts them off. */
const MOST_CUT_OFF = 0.1;
/** The model's edges are coarse: they are told again by their colours. */
const ROUNDS = 2;

/** What the model sees in a part of a picture. */
interface Look {
  part: cv.Rect;
  /** Of each pixel, in rows of `SIDE`. */
  sureness: Float32Array;
  /** Whether somebody is there, and whole. */
  isFound: boolean;
  /** Whether that is beyond doubt. */
  isClear: boolean;
}

let model: ReturnType<typeof loadModel> | undefined;

function loadModel() {
  const path = createRequire(import.meta.url).resolve(MODEL);
  cv.FS_createDataFile("/", "people.tflite", readFileSync(path), true, false, false);
  return cv.readNet("people.tflite");
}

/** Looks for people. The model takes many an animal or thing for one that stands in the middle as they do. */
export function lookForPeople(picture: cv.Mat): Look {
  return look(picture, 1);
}

/** Where a look is sure of somebody: 255 there, else 0. */
export function whereSure(look: Look, picture: cv.Mat): Uint8Array {
  const sureness = surenessOf(look, picture);
  return maskWhere(sureness.length, (at) => sureness[at] > SURE);
}

/**
 * Cuts out whom a picture is about: 255 there, else 0. Nothing where nobody is found.
 * @param first look at the whole picture
 */
export function cutOutPeople(picture: cv.Mat, first: Look): Uint8Array | undefined {
  // A closer look may leave out feet, or whoever stands aside.
  let best = first;
  for (const size of closerLooks) if (!best.isFound) best = look(picture, size);
  if (!best.isFound) return undefined;
  return cutByColours(picture, Uint8Array.from(surenessOf(best, picture), classOf), ROUNDS);
}

/** How sure a look is of each pixel of the picture. */
function surenessOf({ part, sureness }: Look, { cols, rows }: cv.Mat): Float32Array {
  const whole = hold(new cv.Mat(rows, cols, cv.CV_32F, new cv.Scalar(0)));
  const answer = hold(new cv.Mat(SIDE, SIDE, cv.CV_32F));
  answer.data32F.set(sureness);
  cv.resize(answer, answer, new cv.Size(part.width, part.height), 0, 0, cv.INTER_LINEAR);
  answer.copyTo(hold(whole.roi(part)));
  return whole.data32F.slice();
}

function classOf(sureness: number): number {
  if (sureness > CERTAIN) return cv.GC_FGD;
  if (sureness < RULED_OUT) return cv.GC_BGD;
  return sureness > 0.5 ? cv.GC_PR_FGD : cv.GC_PR_BGD;
}

/** @param size of the part that is looked at, in parts of the picture's sides */
function look(picture: cv.Mat, size: number): Look {
  const [width, height] = [picture.cols, picture.rows].map((side) => Math.ceil(side * size));
  const part = new cv.Rect(
    Math.floor((picture.cols - width) / 2),
    Math.floor((picture.rows - height) * ABOVE),
    width,
    height,
  );
  model ??= loadModel();
  const small = hold(new cv.Mat());
  const side = new cv.Size(SIDE, SIDE);
  cv.resize(hold(picture.roi(part)), small, side, 0, 0, cv.INTER_AREA);
  model.setInput(hold(cv.blobFromImage(small, 1 / 255, side, new cv.Scalar(), false, false)));
  const sureness = hold(model.forward()).data32F.slice();

  const sure = sureness.filter((value) => value > SURE).length;
  const unsure = sureness.filter((value) => value > UNSURE && value <= SURE).length;
  const doubt = unsure / Math.max(1, sure);
  const outline = sureness.filter((_, at) => isOnEdge(at));
  const cutOff = outline.filter((value) => value > 0.5).length / outline.length;
  const isWhole = size === 1 || cutOff <= MOST_CUT_OFF;
  const isFound = sure >= SMALLEST * sureness.length && doubt <= MOST_DOUBT && isWhole;
  return { part, sureness, isFound, isClear: isFound && doubt < LITTLE_DOUBT };
}

const isOnEdge = (at: number) =>
  at < SIDE || at >= SIDE * (SIDE - 1) || at % SIDE === 0 || at % SIDE === SIDE - 1;
