import { z } from "zod";

const colour = z.int().min(0).max(0xffffff);
const percent = z.number().min(0).max(100);

/** What a page sends. Fields that this service doesn't know are dropped. */
export const fontStyle = z.object({
  id: z.union([z.string(), z.number()]),
  font_size: z.number(),
  font_path: z.string(),
  thickness: z.boolean(),
  italic: z.boolean(),
  underline: z.boolean(),
  text_color: colour,
  text_color_alpha: percent,
  align_type: z.int(),
  letter_space: z.number(),
  line_space: z.number(),
  stroke: z.array(z.object({ color: colour, width: z.number().min(0) })),
  shadow_intensity: percent,
  shadow_color: colour,
  shadow_alpha: percent,
  shadow_shift: z.object({ x: z.number(), y: z.number() }),
  auto_wrap: z.object({ had_adjust_max_width: z.boolean(), doc_width: z.number() }).optional(),
});
