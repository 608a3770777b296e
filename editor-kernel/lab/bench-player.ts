// What the benchmarks' pages share.
import type { BMVideoProjectModel } from "#draft";
import type { PreviewPlayerImpl } from "../player/preview-player.ts";
import { KEvents } from "../vocabulary/events.ts";
import { startPreview } from "./start-preview.ts";

export const media = (name: string) => new URL(`/test-media/${name}`, location.href).href;
export const wait = (milliseconds: number) =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

export const counts = { mediaElements: 0, textures: 0 };
countThings();

/** Leads to the loudspeakers, of the player that was made last. */
export let output: AudioNode | undefined;
AudioNode.prototype.connect = new Proxy(AudioNode.prototype.connect, {
  apply(connect, node, values) {
    if (values[0] instanceof AudioDestinationNode) output = node;
    return Reflect.apply(connect, node, values);
  },
});

export async function start(draft: BMVideoProjectModel): Promise<PreviewPlayerImpl> {
  const canvas = document.createElement("canvas");
  canvas.style.cssText = "width: 640px; height: 360px; transform: scaleY(-1)";
  document.body.replaceChildren(canvas);
  const player = await startPreview({ canvas });
  await load(player, draft);
  return player;
}

export function end(player: PreviewPlayerImpl): void {
  player.detachCanvas();
  player.destroy();
}

/** Gives the milliseconds until the frame is drawn. */
export async function load(player: PreviewPlayerImpl, draft: BMVideoProjectModel): Promise<number> {
  const begin = performance.now();
  const drawn = new Promise((resolve) => player.once(KEvents.DRAFT_FIRST_FRAME_RENDERED, resolve));
  if (!(await player.setEditorDraft(draft))) throw new Error("The draft was refused");
  await drawn;
  return performance.now() - begin;
}

function countThings(): void {
  const createElement = document.createElement.bind(document);
  document.createElement = (name: string, options?: ElementCreationOptions) => {
    if (["video", "audio", "img"].includes(name)) counts.mediaElements++;
    return createElement(name, options);
  };
  const { prototype } = WebGL2RenderingContext;
  const { createTexture, deleteTexture } = prototype;
  prototype.createTexture = function () {
    counts.textures++;
    return createTexture.call(this);
  };
  prototype.deleteTexture = function (texture) {
    if (texture) counts.textures--;
    deleteTexture.call(this, texture);
  };
}
