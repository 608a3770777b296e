import { z } from "zod";
import { LongToShortType } from "#app/contract";
import { text } from "../operations/handler.ts";

const time = z.number().min(0).optional();
const film = {
  // Of an upload it is the name of the file, and results get an extension of their own.
  title: text.transform((title) => title.replace(/\.(mp4|mov)$/i, "")),
  file_bs_key: text,
  clip_begin: time,
  clip_end: time,
  scene_id: z.string().optional(),
};
const clipping = {
  ...film,
  keep_price_info: z.boolean().optional(),
  aspect_ratio: z.string().nullable().default(null),
};

export const longToShortForm = z.discriminatedUnion("type", [
  z.object({ type: z.literal(LongToShortType.NO_CLIPPING), ...film }),
  z.object({
    type: z.literal(LongToShortType.STORYLINE_REFINEMENT),
    ...clipping,
    story_line_id: z.string().optional(),
    story_line_custom: z.string().optional(),
  }),
  z.object({
    type: z.literal(LongToShortType.RAW_CLIPS_EXTRACTION),
    ...clipping,
    raw_clip_option_ids: z.array(text),
    raw_clip_option_custom: z.string().optional(),
    clip_length_min: time,
    clip_length_max: time,
  }),
]);
