import { type LongToShortRequest, LongToShortType, type Received } from "#app/contract";
import { list, malformed, optionalNumber, optionalText, text } from "../operations/arguments.ts";

/** Checks what the page sent. */
export function readRequest(sent: Received<"submitLongToShort">): LongToShortRequest {
  const film = {
    // Of an upload it is the name of the file, and results get an extension of their own.
    title: text(sent.title, "title").replace(/\.(mp4|mov)$/i, ""),
    file_bs_key: text(sent.file_bs_key, "file_bs_key"),
    clip_begin: optionalNumber(sent.clip_begin, "clip_begin"),
    clip_end: optionalNumber(sent.clip_end, "clip_end"),
    scene_id: optionalText(sent.scene_id, "scene_id"),
  };
  const options = () => ({
    keep_price_info: sent.keep_price_info === true,
    aspect_ratio: optionalText(sent.aspect_ratio ?? undefined, "aspect_ratio") ?? null,
  });
  switch (sent.type) {
    case LongToShortType.NO_CLIPPING:
      return { type: sent.type, ...film };
    case LongToShortType.STORYLINE_REFINEMENT:
      return {
        type: sent.type,
        ...film,
        ...options(),
        story_line_id: optionalText(sent.story_line_id, "story_line_id"),
        story_line_custom: optionalText(sent.story_line_custom, "story_line_custom"),
      };
    case LongToShortType.RAW_CLIPS_EXTRACTION:
      return {
        type: sent.type,
        ...film,
        ...options(),
        raw_clip_option_ids: list(sent.raw_clip_option_ids, "raw_clip_option_ids").map((id) =>
          text(id, "raw_clip_option_ids"),
        ),
        raw_clip_option_custom: optionalText(sent.raw_clip_option_custom, "raw_clip_option_custom"),
        clip_length_min: optionalNumber(sent.clip_length_min, "clip_length_min"),
        clip_length_max: optionalNumber(sent.clip_length_max, "clip_length_max"),
      };
    default:
      throw malformed("type");
  }
}
