import { z } from "zod";
import type { AiToolsTaskRequest } from "#app/contract";
import type { ToolPicture } from "./tool-picture-box.tsx";

export type TryOnType = "jewelry" | "clothes" | "bags";

export interface TryOnValues {
  toolType: TryOnType;
  productImage: ToolPicture | null;
  /** Words that describe the model, or a picture. */
  model: string | ToolPicture | null;
  aspectRatio: string;
  /** The storage key of the painted mask. */
  maskImage: string | null;
}

const picture: z.ZodType<ToolPicture> = z.object({
  key: z.string().min(1),
  url: z.string().optional(),
  businessId: z.string().optional(),
});

export const tryOnSchema: z.ZodType<TryOnValues> = z
  .object({
    toolType: z.enum(["jewelry", "clothes", "bags"]),
    productImage: picture.nullable().refine((image) => image !== null),
    model: z.union([z.string(), picture]).nullable(),
    aspectRatio: z.string(),
    maskImage: z.string().nullable(),
  })
  .refine(({ toolType, model, maskImage }) => !needsMask(toolType, model) || maskImage, {
    path: ["maskImage"],
    error: "aiTools.vto.hintForDrawing",
  });

export const emptyTryOn: TryOnValues = {
  toolType: "jewelry",
  productImage: null,
  model: null,
  aspectRatio: "1:1",
  maskImage: null,
};

/** Jewelry is put where the user has painted the model's picture. */
export const needsMask = (toolType: TryOnType, model: TryOnValues["model"]) =>
  toolType === "jewelry" && model !== null && typeof model !== "string";

export function tryOnRequest({
  toolType,
  productImage,
  model,
  aspectRatio,
  maskImage,
}: TryOnValues) {
  const modelPicture = typeof model === "string" ? null : model;
  return {
    project_id: productImage?.businessId ?? modelPicture?.businessId,
    lumora_tool_type: toolType === "jewelry" ? "jewelry_model" : "bag_model",
    params: {
      product_image: productImage?.key ?? "",
      ...(typeof model === "string" && { model_image: null, model_prompt: model }),
      ...(modelPicture && { model_image: modelPicture.key }),
      // A result with a mask has the size of the model's picture.
      ...(maskImage ? { mask_image: maskImage } : { product_ratio: aspectRatio }),
    },
  } satisfies Omit<AiToolsTaskRequest, "title">;
}
