/*
 * Runs the upload box in a real browser against a web service, whose address and token are
 * injected. Pictures arrive by file choice, drop, paste or the component's handle. The tests then
 * compare what the box shows with what it told its owner through onSrcChange, a mock that is
 * shared and reset before each test.
 */
import { createRef } from "react";
import { beforeAll, beforeEach, expect, inject, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { LStorage } from "../storage.ts";
import {
  ImageUploader,
  type ImageUploaderHandle,
  type ImageUploaderProps,
} from "./image-uploader.tsx";
import type { UploadedImage } from "./use-picture-upload.ts";

const { address, token } = inject("webService");
const picture = mediaAddress("picture.png");

let png: File;
beforeAll(async () => {
  // Has to come before the first upload, as the page's bearer token is read from local storage.
  LStorage.setBearer(token);
  png = new File([await (await fetch(picture)).blob()], "cup.png", { type: "image/png" });
});

const onSrcChange = vi.fn<(image: UploadedImage | null) => void>();
beforeEach(() => onSrcChange.mockReset());
/**
 * A function, so that it reads the calls made up to that moment. Null stands for a lost picture.
 */
const reported = () => onSrcChange.mock.calls.map(([image]) => image);

/**
 * The box fills its parent, so the wrapper gives it a size. Later props win over the defaults
 * here.
 */
function showBox(props: Partial<ImageUploaderProps> = {}) {
  const handle = createRef<ImageUploaderHandle>();
  show(
    <div className="h-50 w-80">
      <ImageUploader ref={handle} scene="ai_tools" onSrcChange={onSrcChange} {...props} />
    </div>,
  );
  return { handle, box: page.getByLabelText("Drag and drop or paste file here") };
}

/** Drops or pastes on the box what a user could have dragged or copied. */
async function give(
  way: "drop" | "paste",
  { files = [], html = "" }: { files?: File[]; html?: string },
) {
  const data = new DataTransfer();
  for (const file of files) data.items.add(file);
  if (html) data.setData("text/html", html);
  // Bubbling carries the event from the label to React's handlers and to the paste listener on the
  // document. Without cancelable, defaultPrevented would stay false whatever the box does.
  const options = { bubbles: true, cancelable: true };
  const event =
    way === "drop"
      ? new DragEvent("drop", { ...options, dataTransfer: data })
      : new ClipboardEvent("paste", { ...options, clipboardData: data });
  document.querySelector("label")?.dispatchEvent(event);
  return event;
}

test("a chosen picture is stored, shown and told, and goes when it is deleted", async () => {
  const onUploadComplete = vi.fn();
  const { box } = showBox({ onUploadComplete, canDelete: true });
  await userEvent.upload(box, png);
  await expect.element(page.getByAltText("Preview")).toBeVisible();
  // The mock answers nothing, so the box shows the local file, which is why a blob address is
  // expected below.
  const [{ id, key }] = onUploadComplete.mock.lastCall ?? expect.unreachable("Nothing was stored");
  expect(id).not.toBe("");
  // The null comes first because taking a picture empties the box before the upload starts.
  expect(reported()).toEqual([
    null,
    { filePath: key, url: expect.stringMatching(/^blob:/), width: 640, height: 360 },
  ]);
  // Asks the storage itself, so the test doesn't rest on the box's word. The length shows that the
  // whole file arrived.
  const headers = { Authorization: `Bearer ${token}` };
  const stored = await fetch(`${address}/storage/lumora/${key}`, { method: "HEAD", headers });
  expect(stored.headers.get("Content-Length")).toBe(String(png.size));

  await userEvent.click(page.getByRole("button", { name: "Delete" }));
  await expect.element(page.getByText("Drag and drop or paste file here")).toBeVisible();
  expect(reported()).toHaveLength(3);
  expect(reported()[2]).toBeNull();
});

test("pictures come out of other pages, whose scripts never run", async () => {
  // The handler and the script in the dropped markup would call this global; at the end it must
  // have no calls.
  Object.assign(window, { attack: vi.fn() });
  // A text refuses the picture, so nothing is sent. It also appears in the box, where the pointer
  // steps below use it to find the box.
  const onBeforeUpload = vi.fn((_: File) => "Seen");
  showBox({ onBeforeUpload });
  // These bytes are no picture, yet the owner's check sees the file, since it runs before the type
  // check and before decoding.
  const data = `data:image/png;base64,${btoa("no picture")}`;
  await give("drop", { html: `<img src="${data}" onerror="attack()"><script>attack()</script>` });
  await expect.poll(() => onBeforeUpload.mock.calls).toHaveLength(1);
  await give("drop", { html: `<p><img src="${picture}">` });
  await expect.poll(() => onBeforeUpload.mock.calls).toHaveLength(2);

  // A paste is for the box below the pointer.
  await userEvent.unhover(page.getByText("Seen"));
  expect((await give("paste", { files: [png] })).defaultPrevented).toBe(false);
  await userEvent.hover(page.getByText("Seen"));
  // Words without a picture are left to the browser, even with the pointer over the box.
  expect((await give("paste", { html: "<b>Words</b>" })).defaultPrevented).toBe(false);
  // With both a file and markup on the clipboard the file wins, hence the name "cup.png" in the
  // third place below.
  await give("paste", { files: [png], html: `<img src="${picture}">` });
  await expect.poll(() => onBeforeUpload.mock.calls).toHaveLength(3);
  const taken = onBeforeUpload.mock.calls.map(([{ name, type }]) => `${name} ${type}`);
  expect(taken).toEqual([
    "dropped-image.png image/png",
    "dropped-image.png image/png",
    "cup.png image/png",
  ]);
  expect(window).toHaveProperty("attack.mock.calls", []);
});

test.each<[string, File, Partial<ImageUploaderProps>, string]>([
  ["of another type", new File(["x"], "a.gif", { type: "image/gif" }), {}, "Unsupported formats"],
  ["that is none", new File(["x"], "a.png", { type: "image/png" }), {}, "Unsupported formats"],
  [
    "that its owner doesn't want",
    new File([], "a.png"),
    { onBeforeUpload: () => "Too large" },
    "Too large",
  ],
  [
    "that can't be noted",
    new File(["x"], "a.png", { type: "image/png" }),
    { onUploadComplete: () => Promise.reject(new Error("No network")) },
    "Upload failed. Please try again.",
  ],
])(
  "a picture %s is refused with a text, and the one before is gone",
  async (_, file, props, text) => {
    showBox(props);
    await give("drop", { files: [file] });
    await expect.element(page.getByText(text)).toBeVisible();
    // Taking a file reports null at once, so the list isn't empty here. No refused picture may
    // follow it.
    expect(reported().every((image) => image === null)).toBe(true);
  },
);

test("of two pictures the later wins, however long the first takes", async () => {
  let finishFirst = () => {};
  const onBeforeUpload = vi.fn((_: File) => true as boolean | Promise<boolean>);
  // Holds back the first picture's check alone; later calls get true at once.
  onBeforeUpload.mockReturnValueOnce(
    new Promise((resolve) => {
      finishFirst = () => resolve(true);
    }),
  );
  const { handle } = showBox({ onBeforeUpload });
  await give("drop", { files: [png] });
  await expect.element(page.getByText("Uploading...")).toBeVisible();
  handle.current?.upload(picture);
  await expect.element(page.getByAltText("Preview")).toBeVisible();
  finishFirst();
  // Gives the first picture time to report itself, if its end were not ignored.
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Nulls are filtered out, which leaves the one picture that came through the handle.
  expect(reported().filter(Boolean)).toHaveLength(1);

  // The box logs an address that it can't fetch; this keeps the expected message out of the test's
  // output.
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  handle.current?.upload(mediaAddress("picture.png", { status: 404 }));
  await expect.element(page.getByRole("progressbar")).not.toBeInTheDocument();
  // The box is emptied only after a fetch has succeeded, so a failed one leaves the shown picture
  // in place.
  await expect.element(page.getByAltText("Preview")).toBeVisible();
});

test("an upload that was given up for a picture that can't be fetched is told as gone", async () => {
  // Never settles, so the upload hangs after the file is stored and before anything is shown.
  const onUploadComplete = vi.fn(() => new Promise(() => {}));
  const { handle } = showBox({ onUploadComplete });
  await give("drop", { files: [png] });
  await expect.poll(() => onUploadComplete.mock.calls).toHaveLength(1);
  // Drops the null from the start of that upload, so that the one below can only come from the
  // failed fetch.
  onSrcChange.mockReset();
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  handle.current?.upload(mediaAddress("picture.png", { status: 404 }));
  await expect.element(page.getByText("Failed to process dropped image")).toBeVisible();
  expect(reported()).toEqual([null]);
});
