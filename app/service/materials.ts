import type { FontStyleRecord, MaterialQuery } from "#app/contract";
import { callService } from "./call.ts";

/** @param path the object-storage key of an uploaded picture */
export const getMaterialDetail = (path: string) =>
  callService("getMaterialDetail", { sent: { path } });
export const getBGM = (query: MaterialQuery) => callService("getBGM", { sent: query });
export const searchSoundEffects = (query: MaterialQuery) =>
  callService("searchSoundEffects", { sent: query });
export const searchPhotos = (query: MaterialQuery) => callService("searchPhotos", { sent: query });
export const searchVideos = (query: MaterialQuery) => callService("searchVideos", { sent: query });
export const searchEmojis = (query: MaterialQuery) => callService("searchEmojis", { sent: query });

export const getFontList = () => callService("getFontList", {});
export const getFontStyleList = () => callService("getFontStyleList", {});
export const addFontStyle = (styles: FontStyleRecord[]) =>
  callService("addFontStyle", { sent: { styles } });
export const updateFontStyle = (styles: FontStyleRecord[]) =>
  callService("updateFontStyle", { sent: { styles } });
export const deleteFontStyle = (ids: string[]) => callService("deleteFontStyle", { sent: { ids } });
/** Ready-made texts. */
export const getFlowerList = () => callService("getFlowerList", {});
