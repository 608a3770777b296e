import { createRef } from "react";
import { beforeAll, expect, inject, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { LStorage } from "#app";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { MultiImageUploader, type MultiImageUploaderHandle } from "./multi-image-uploader.tsx";

const { token } = inject("webService");

beforeAll(() => LStorage.setBearer(token));

test("pictures are checked, stored in their order, and shown; too many are not taken", async () => {
  const uploader = createRef<MultiImageUploaderHandle>();
  show(
    <MultiImageUploader
      ref={uploader}
      scene="ai_tools"
      maxNumber={4}
      onBeforeUpload={({ file, width }) =>
        file.name === "refused.png" ? `${width}px is too wide` : true
      }
    />,
  );
  const stored = () => uploader.current?.images.map(({ name, key }) => key && name);
  const picker = page.getByLabelText("Drag and drop or paste file here");
  const bytes = await (await fetch(mediaAddress("picture.png"))).blob();
  const picture = (name: string) => new File([bytes], name, { type: "image/png" });
  await userEvent.upload(picker, [
    picture("first.png"),
    picture("refused.png"),
    new File(["GIF89a"], "moving.gif", { type: "image/gif" }),
  ]);
  await expect.poll(stored).toEqual(["first.png"]);
  await expect
    .element(page.getByRole("button", { name: "Image 2: 640px is too wide" }))
    .toBeVisible();
  await expect
    .element(page.getByRole("button", { name: "Image 3: Unsupported formats" }))
    .toBeVisible();

  await userEvent.upload(picker, [picture("a.png"), picture("b.png")]);
  await expect.element(page.getByRole("alert")).toHaveTextContent("Up to 4 images");
  await userEvent.click(page.getByRole("button", { name: "Delete Image 3" }));
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();

  const data = new DataTransfer();
  data.setData(
    "text/html",
    `<p>A page</p><img src="${mediaAddress("picture.jpg")}" onerror="x()">`,
  );
  const event = new DragEvent("drop", { dataTransfer: data, bubbles: true, cancelable: true });
  document.querySelector("ul")?.dispatchEvent(event);
  await expect.poll(stored).toEqual(["first.png", "dropped-image.png"]);

  await userEvent.click(page.getByRole("button", { name: "Image 1", exact: true }));
  await expect.element(page.getByRole("dialog", { name: "first.png" })).toBeVisible();
  await userEvent.keyboard("{Escape}");
  uploader.current?.resetImages([
    {
      id: "1",
      name: "",
      status: "completed",
      progress: 100,
      remoteUrl: mediaAddress("picture.png"),
    },
  ]);
  await expect.poll(() => uploader.current?.images.map(({ id }) => id)).toEqual(["1"]);
});
