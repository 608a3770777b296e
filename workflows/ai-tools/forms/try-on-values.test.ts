import { expect, test } from "vitest";
import { emptyTryOn, type TryOnValues, tryOnRequest, tryOnSchema } from "./try-on-values.ts";

const productImage = { key: "product", businessId: "1" };
const model = { key: "model", businessId: "2" };

test.each<[string, Partial<TryOnValues>, unknown]>([
  [
    "jewelry on a model in words",
    { model: "a tall woman" },
    {
      project_id: "1",
      lumora_tool_type: "jewelry_model",
      params: {
        product_image: "product",
        model_image: null,
        model_prompt: "a tall woman",
        product_ratio: "1:1",
      },
    },
  ],
  [
    "jewelry on a painted picture",
    { model, maskImage: "mask" },
    {
      project_id: "1",
      lumora_tool_type: "jewelry_model",
      params: { product_image: "product", model_image: "model", mask_image: "mask" },
    },
  ],
  [
    "clothes on a picture",
    { toolType: "clothes", model, aspectRatio: "9:16" },
    {
      project_id: "1",
      lumora_tool_type: "bag_model",
      params: { product_image: "product", model_image: "model", product_ratio: "9:16" },
    },
  ],
  [
    "a bag out of a sample, without a model",
    { toolType: "bags", productImage: { key: "sample" } },
    {
      project_id: undefined,
      lumora_tool_type: "bag_model",
      params: { product_image: "sample", product_ratio: "1:1" },
    },
  ],
])("%s", (_, entered, request) => {
  const values = { ...emptyTryOn, productImage, ...entered };
  expect(tryOnSchema.safeParse(values).success).toBe(true);
  expect(tryOnRequest(values)).toStrictEqual(request);
});

test("jewelry on a picture needs the painted area", () => {
  const { error } = tryOnSchema.safeParse({ ...emptyTryOn, productImage, model });
  expect(error?.issues.map(({ path, message }) => [path[0], message])).toEqual([
    ["maskImage", "aiTools.vto.hintForDrawing"],
  ]);
});
