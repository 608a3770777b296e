import { beforeAll, expect, inject, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { LStorage } from "#app";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { MaterialsUploader } from "./materials-uploader.tsx";
import type { Material } from "./read-material.ts";

const { token } = inject("webService");

beforeAll(() => LStorage.setBearer(token));

const fileOf = async (name: string, type: string) =>
  new File([await (await fetch(mediaAddress(name))).blob()], name, { type });
const noMaterials: Material[] = [];

function showUploader() {
  const selected: { name: string; duration: number; isStored: boolean }[][] = [];
  show(
    <>
      <label htmlFor="materials">Materials</label>
      <MaterialsUploader
        id="materials"
        initialFiles={noMaterials}
        sessionId="wizard"
        onFilesChange={(materials) =>
          selected.push(
            materials.map(({ originName: name, duration = 0, key, businessId }) => ({
              name,
              duration: Math.round(duration),
              isStored: Boolean(key && businessId),
            })),
          )
        }
      />
    </>,
  );
  return { selected, picker: page.getByLabelText("Materials") };
}

test("films and pictures are stored and selected, other files say why not", async () => {
  const { selected, picker } = showUploader();
  const picture = await fileOf("picture.png", "image/png");
  const tooLarge = new File([new Uint8Array(10 * 1024 ** 2 + 1)], "large.png", {
    type: "image/png",
  });
  const sound = await (await fetch(mediaAddress("tone.m4a"))).blob();
  await userEvent.upload(picker, [
    await fileOf("film.mp4", "video/mp4"),
    // The browser can't open it, the service can.
    await fileOf("film-hevc-silent.mp4", "video/mp4"),
    picture,
    new File([sound], "tone.mp4", { type: "video/mp4" }),
    tooLarge,
    new File(["GIF89a"], "moving.gif", { type: "image/gif" }),
    new File(["no film"], "broken.mov", { type: "video/quicktime" }),
  ]);
  const film = { name: "film.mp4", duration: 10, isStored: true };
  const unseen = { name: "film-hevc-silent.mp4", duration: 10, isStored: true };
  const still = { name: "picture.png", duration: 0, isStored: true };
  await expect.poll(() => selected.at(-1)).toEqual([film, unseen, still]);
  for (const reason of [
    "large.png: Please keep image size under 10 MB.",
    "moving.gif: Unsupported formats",
    "broken.mov: Unsupported formats",
    "tone.mp4: Unsupported formats",
  ]) {
    await expect.element(page.getByRole("alert", { name: reason })).toBeInTheDocument();
  }

  await userEvent.click(page.getByRole("checkbox", { name: "film.mp4" }));
  await expect.poll(() => selected.at(-1)).toEqual([unseen, still]);
  await userEvent.upload(picker, picture);
  await expect.poll(() => selected.at(-1)).toEqual([still, unseen, still]);
  await userEvent.hover(page.getByRole("checkbox", { name: "film.mp4" }));
  await userEvent.click(page.getByRole("button", { name: "Preview" }).last());
  await expect.element(page.getByRole("dialog", { name: "picture.png" })).toBeVisible();
});
