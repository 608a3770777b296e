// The engine worker: answers each request of the page with one message.
import {
  fileHandlers,
  type WorkerAnswer,
  type WorkerAnswerPayload,
  type WorkerEvent,
  type WorkerHandlers,
  type WorkerPayload,
  type WorkerRequest,
} from "#editor-kernel/contract";
import { createModule } from "../engine/module.ts";
import { WorkerLog } from "./log.ts";
import { WorkerRenderer } from "./renderer.ts";

const log = new WorkerLog();
const module = createModule();
/** Made for each player that uses the worker. */
let current: WorkerRenderer | undefined;

function renderer(): WorkerRenderer {
  current ??= new WorkerRenderer(module);
  return current;
}

const handlers: WorkerHandlers = {
  // The engine is part of this script, so it needs no locations.
  async init({ logLevel }) {
    if (logLevel) log.level = logLevel;
    await module.initialize();
  },
  attach: (payload) => renderer().attach(payload),
  detach: () => renderer().detach(),
  resize_canvas: (size) => renderer().resize(size),
  set_project: (draft) => renderer().setProject(draft),
  set_file_path_asset_info: ({ filePath, assetInfo }) =>
    renderer().setFilePathAssetInfo(filePath, assetInfo),
  decode_projects: () => renderer().decodeProjects(),
  video_timelines: () => renderer().videoTimelines(),
  audio_timelines: () => renderer().audioTimelines(),
  render: (frame) => renderer().render(frame),
  render_current: () => renderer().renderCurrent(),
  erase_canvas: (color) => renderer().erase(color),
  get_comp_text_box: ({ compText, pos }) => renderer().compTextBox(compText, pos),
  destroy() {
    current?.destroy();
    current = undefined;
  },

  ...fileHandlers(module, log),
  readFileBlob(path) {
    try {
      // A copy, since the file's bytes may lie in a larger buffer that would be sent whole.
      return module.FS.readFile(path).slice();
    } catch {
      return new Uint8Array();
    }
  },
  set_log_level(level) {
    log.level = level;
  },
};

async function answer<Event extends WorkerEvent>(
  event: Event,
  payload: WorkerPayload<Event>,
): Promise<WorkerAnswerPayload<Event>> {
  return handlers[event](payload);
}

self.onmessage = async ({ data }: MessageEvent<WorkerRequest>) => {
  const { event, payload, userData } = data;
  const reply = (result: Pick<WorkerAnswer, "payload" | "error">, moved: Transferable[] = []) =>
    self.postMessage({ event: `${event}-resp`, userData, ...result }, { transfer: moved });
  try {
    const result = await answer(event, payload);
    reply({ payload: result }, result instanceof Uint8Array ? [result.buffer] : []);
  } catch (error) {
    reply({ error });
  }
};
