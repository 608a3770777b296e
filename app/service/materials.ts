import type { MaterialQuery, UploadedMaterial, UploadKeysRequest } from "#app/contract";
import { callService } from "./call.ts";

export const getUploadKeys = (request: UploadKeysRequest) =>
  callService("getUploadKeys", { sent: request });
export const uploadMaterialComplete = (material: UploadedMaterial) =>
  callService("uploadMaterialComplete", { sent: material });
/** @param path the object-storage key of an uploaded picture */
export const getMaterialDetail = (path: string) =>
  callService("getMaterialDetail", { sent: { path } });
export const getBGM = (query: MaterialQuery) => callService("getBGM", { sent: query });
