import { Provider } from "jotai";
import { createRef } from "react";
import { page } from "vitest/browser";
import { store } from "#app/store";
import type { Size } from "#draft";
import { setEngineSource } from "#editor-kernel";
import { packagedEngine } from "#platform/render-engine";
import { show } from "#ui/testing";
import type { AspectRatio } from "../../model/aspect-ratio.ts";
import type { TrackModel } from "../../model/track-model.ts";
import { initHistory } from "../../state/history.ts";
import { modelAtom, selectedClipsAtom } from "../../state/model.ts";
import { currentTimeAtom } from "../../state/playback.ts";
import { PreviewMonitor } from "../preview-monitor.tsx";
import type { PreviewPlayerHandle } from "../preview-player-handle.ts";

/** Opens a draft in the monitor, in an area of this size. */
export function showMonitor(
  draft: TrackModel,
  { width, height }: Size = { width: 344, height: 204 },
  aspectRatio: AspectRatio = { num: 16, den: 9 },
) {
  setEngineSource(packagedEngine);
  store.set(currentTimeAtom, 0);
  store.set(selectedClipsAtom, []);
  store.set(modelAtom, { draft, aspectRatio, maximumWords: 32 });
  initHistory();
  const player = createRef<PreviewPlayerHandle>();
  let tellReady = () => {};
  /** The first frame is drawn. */
  const ready = new Promise<void>((resolve) => {
    tellReady = resolve;
  });
  const remove = show(
    <Provider store={store}>
      <div style={{ width, height }} data-testid="monitor">
        <PreviewMonitor playerRef={player} onMonitorReady={tellReady} />
      </div>
    </Provider>,
  );
  return { player, ready, remove };
}

/** What is seen of the monitor, as its pixels. */
export async function lookAtMonitor(): Promise<ImageData> {
  const base64 = await page.getByTestId("monitor").screenshot({ save: false });
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  const picture = await createImageBitmap(new Blob([bytes]));
  const context = new OffscreenCanvas(picture.width, picture.height).getContext("2d");
  if (!context) throw new Error("The screenshot can't be read");
  context.drawImage(picture, 0, 0);
  return context.getImageData(0, 0, picture.width, picture.height);
}
