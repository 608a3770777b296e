import { strToU8, zipSync } from "fflate";
import { afterAll, expect, it, onTestFinished } from "vitest";
import type { WorkerAnswerPayload, WorkerEvent, WorkerPayload } from "#editor-kernel/contract";
import { card } from "../engine/test-stage.ts";
import workerScript from "./worker.ts?worker&url";

const worker = new Worker(workerScript, { type: "module" });
afterAll(() => worker.terminate());
let lastUserData = 0;

function ask<Event extends WorkerEvent>(
  event: Event,
  payload: WorkerPayload<Event>,
  moved: Transferable[] = [],
): Promise<WorkerAnswerPayload<Event>> {
  const userData = ++lastUserData;
  return new Promise((resolve, reject) => {
    worker.addEventListener("message", function listen({ data }) {
      if (data.event !== `${event}-resp` || data.userData !== userData) return;
      worker.removeEventListener("message", listen);
      if ("error" in data) reject(data.error);
      else resolve(data.payload);
    });
    worker.postMessage({ event, payload, userData }, moved);
  });
}

function stream(...parts: (string | Uint8Array<ArrayBuffer>)[]) {
  return new Response(new Blob(parts)).body ?? new ReadableStream();
}

it("takes a draft, tells what to decode and draws on the page's canvas", async () => {
  await ask("init", { logLevel: undefined, pathPrefix: "/", pathMapping: {} });
  const canvas = document.createElement("canvas");
  document.body.append(canvas);
  onTestFinished(() => canvas.remove());
  const offscreenCanvas = canvas.transferControlToOffscreen();
  await ask("attach", { offscreenCanvas, webGLContextAttributes: undefined }, [offscreenCanvas]);
  await ask("resize_canvas", { width: 100.6, height: 50 });

  expect(await ask("set_project", undefined)).toBe(-1);
  const range = { startTime: 0, endTime: 12.5 };
  const base = { id: 1, clipRange: range, displayRange: range };
  const refused = { ...base, displayRange: { startTime: 5, endTime: 2 } };
  expect(await ask("set_project", { trackAssets: [{ base: { base: refused } }] })).toBe(-1);
  const text = { text: "one", scale: 1 };
  const compText = { base: { id: 7 }, compInfo: { layerInfos: [{ textInfo: text }] } };
  const draft = {
    trackAssets: [{ path: "a.mp4", base: { base } }],
    compTextAssets: [{ base: compText }],
    templateAssets: [{ placeholderTrackAssetId: 1 }],
  };
  expect(await ask("set_project", draft)).toBe(12.5);

  const { main, templates } = await ask("decode_projects", undefined);
  expect(main.videoAssets).toEqual([{ assetId: "1", inPoint: 0, outPoint: 312.5 }]);
  expect([...templates.keys()]).toEqual(["1"]);
  const [timeline] = await ask("video_timelines", undefined);
  expect(timeline?.assetsDecodeTimespan).toEqual([
    { data: expect.objectContaining({ assetPath: "a.mp4", referenceId: "1", onMainTrack: true }) },
  ]);
  const box = await ask("get_comp_text_box", { compText, pos: undefined });
  expect(box).toMatchObject({ textId: 7, outerBound: { center: { x: 50, y: 50 } } });

  const bitmap = await createImageBitmap(card(100, 50, "#f00", "#0f0"));
  const unit = { refId: "1", onMainTrack: false, pts: 0, assetExpectedPts: 0, bitmap };
  const done = { isRendered: true, glErrorCode: 0 };
  expect(await ask("render", { pts: 1, frames: [unit] }, [bitmap])).toEqual(done);
  expect(await ask("render_current", undefined)).toEqual(done);
  await expect
    .poll(() => colours(canvas))
    .toEqual([
      [0, 255, 0],
      [255, 0, 0],
    ]);

  await ask("erase_canvas", { red: 0, green: 0, blue: 1, alpha: 1 });
  await expect.poll(() => colours(canvas)[0]).toEqual([0, 0, 255]);
  await ask("detach", undefined);
  expect(await ask("render_current", undefined)).toEqual({ isRendered: false, glErrorCode: 0 });
  await ask("destroy", undefined);
  expect(await ask("decode_projects", undefined)).toMatchObject({ main: { videoAssets: [] } });
});

/** Colours of the frame's top left and bottom right; the canvas has its first row at the bottom. */
function colours(canvas: HTMLCanvasElement) {
  const copy = new OffscreenCanvas(100, 50).getContext("2d");
  copy?.drawImage(canvas, 0, 0);
  return [5, 95].map((x) => [...(copy?.getImageData(x, 50 - x / 2, 1, 1).data ?? [])].slice(0, 3));
}

it("keeps files and fonts", async () => {
  await ask("chdir", "/");
  const plain = stream("plain");
  await ask("store_file_content", { path: "a/b.txt", stream: plain }, [plain]);
  expect(await ask("readFile", "a/b.txt")).toBe("plain");
  expect(await ask("readFileBlob", "a/b.txt")).toEqual(new TextEncoder().encode("plain"));
  expect(await ask("readFileBlob", "a/none")).toHaveLength(0);

  const archive = zipSync({ "in/c.txt": strToU8("zipped"), "../out.txt": strToU8("outside") });
  const zipped = stream(new Uint8Array(archive));
  await ask("store_file_content_auto_unzip", { path: "z", stream: zipped }, [zipped]);
  await ask("chdir", "z");
  expect([await ask("cwd", undefined), await ask("readFile", "in/c.txt")]).toEqual([
    "/z",
    "zipped",
  ]);
  await expect(ask("readFile", "/out.txt")).rejects.toThrow("no file /out.txt");

  const noFont = { fontId: "3", fontPath: "in/c.txt" };
  await expect(ask("add_font", noFont)).rejects.toThrow("is no font");
  await ask("set_fonts", []);
});
