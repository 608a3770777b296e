import { z } from "zod";
import { ProportionOptions } from "#app";
import type { Material } from "../materials/read-material.ts";

/** A generated script counts as present from this length on. */
export const SCRIPT_MIN_LENGTH = 20;
export const SCRIPT_MAX_LENGTH = 2000;

const FEWEST_MATERIALS = 3;
const MOST_MATERIALS = 8;
/** Of all materials together, in seconds. */
const SHORTEST_DURATION = 30;
const LONGEST_DURATION = 600;

const durationOf = (materials: Material[]) =>
  materials.reduce((sum, { duration = 0 }) => sum + duration, 0);

/** The rules of the form for a video made from a script. Messages are source texts of the catalogue. */
export const scriptConfigSchema = z.object({
  assets: z
    .array(z.custom<Material>())
    .refine((list) => list.length >= FEWEST_MATERIALS || durationOf(list) >= SHORTEST_DURATION, {
      error:
        "To ensure the quality, the total video duration must be at least 30 seconds, or the number of materials no fewer than 3.",
    })
    .refine((list) => list.length <= MOST_MATERIALS && durationOf(list) <= LONGEST_DURATION, {
      error: "The total duration or quantity of the material exceeds the maximum limit.",
    }),
  subject: z
    .string()
    .min(1, "Subject is required")
    .max(100, "Subject must be less than 100 characters"),
  details: z
    .string()
    .min(1, "Details are required")
    .max(3000, "Details must be less than 3000 characters"),
  targetAudience: z.string().optional(),
  scriptStyle: z.string().min(1, "Script style is required"),
  aspectRatio: z.enum(
    ProportionOptions.map(({ value }) => value),
    "Please select at least one option.",
  ),
  videoLength: z.string(),
  language: z.string().min(1, "Video language is required"),
  aiPackaging: z.boolean(),
});
