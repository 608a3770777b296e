import { Provider } from "jotai";
import { beforeAll, beforeEach, expect, inject, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { LStorage } from "#app";
import { store } from "#app/store";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { newMainClip } from "../../model/new-clips.ts";
import type { FilmClip } from "../../model/track-model.ts";
import { EmptyModel } from "../../model/track-model.ts";
import { historyAtom, initHistory, undo } from "../../state/history.ts";
import { aspectRatioAtom, draftAtom, modelAtom } from "../../state/model.ts";
import { projectInfoAtom, projectMetaAtom } from "../../state/project.ts";
import { AspectRatioMenu } from "./aspect-ratio-menu.tsx";
import { BackgroundMenu } from "./background-menu.tsx";

const { token } = inject("webService");

beforeAll(() => LStorage.setBearer(token));

beforeEach(() => {
  const mediaInfo = { width: 1920, height: 1080 };
  const film = newMainClip({ url: "https://host/film.mp4", ...mediaInfo, duration: 10 });
  const draft = { ...EmptyModel, main: [[film]] };
  store.set(modelAtom, { draft, aspectRatio: { num: 16, den: 9 }, maximumWords: 32 });
  store.set(projectInfoAtom, { name: "Film", mediaInfo });
  store.set(projectMetaAtom, (meta) => ({ ...meta, project_id: "one" }));
  initHistory();
});

const film = (): FilmClip => store.get(draftAtom).main[0][0];
const steps = () => store.get(historyAtom).past.length;
const button = (name: string) => page.getByRole("button", { name });
const choose = async (from: string, item: string) => {
  await userEvent.click(button(from));
  await userEvent.click(page.getByRole("menuitem", { name: item }));
};

test("the film's own ratio and the others are steps of the history, once each", async () => {
  const onLayoutChange = vi.fn();
  show(
    <Provider store={store}>
      <AspectRatioMenu onLayoutChange={onLayoutChange} />
    </Provider>,
  );
  await choose("Original", "16:9");
  await expect.element(button("Original")).toBeVisible();
  expect(steps()).toBe(0);

  await choose("Original", "9:16");
  await choose("9:16", "9:16");
  expect(store.get(aspectRatioAtom)).toEqual({ num: 9, den: 16 });
  expect(steps()).toBe(1);
  undo();
  await choose("Original", "Fill");
  expect(film().base.positioningMethod).toBe(2);
  expect(onLayoutChange.mock.calls).toEqual([["fit"], ["fill"]]);
});

test("a value that is dragged is one step, and a picture counts once the engine has it", async () => {
  const onSetImage = vi.fn(async () => {});
  show(
    <Provider store={store}>
      <BackgroundMenu visible onSetImage={onSetImage} />
    </Provider>,
  );
  await userEvent.click(button("Background"));
  await userEvent.click(page.getByRole("tab", { name: "Blur" }));
  expect(steps()).toBe(1);
  page.getByRole("slider").element().focus();
  // However long the machine takes between the keys, the value doesn't come to rest.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await userEvent.keyboard("{ArrowRight}{ArrowRight}{ArrowRight}");
  vi.runOnlyPendingTimers();
  vi.useRealTimers();
  const radius = () => film().base.paddingAreaOptions?.currentFrameBlurOptions?.gaussianBlurRadius;
  expect(radius()).toBeCloseTo(0.0265);
  expect(steps()).toBe(2);

  await userEvent.click(page.getByRole("tab", { name: "Image" }));
  const picture = await (await fetch(mediaAddress("picture.png"))).blob();
  const box = page.getByLabelText("Drag and drop or paste file here");
  await userEvent.upload(box, new File([picture], "a.png", { type: "image/png" }));
  await expect.poll(() => film().base.paddingAreaOptions?.image?.path).toBeTruthy();
  const filePath = film().base.paddingAreaOptions?.image?.path;
  const assetInfo = { width: 640, height: 360 };
  expect(onSetImage).toHaveBeenCalledWith({ url: expect.any(String), filePath, assetInfo });
  expect(steps()).toBe(3);

  // Meanwhile the user opens another project, which keeps its background.
  onSetImage.mockImplementationOnce(async () => {
    store.set(projectMetaAtom, (meta) => ({ ...meta, project_id: "another" }));
  });
  await userEvent.upload(box, new File([picture], "b.png", { type: "image/png" }));
  await expect.poll(() => onSetImage.mock.calls.length).toBe(2);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(film().base.paddingAreaOptions?.image?.path).toBe(filePath);
});
