import { readAscii, readUint32 } from "#player/base";
import { readBoxes } from "./boxes.ts";

/** What a film says about itself, by four-character names such as "©nam". */
export type UserData = Record<string, string>;

const ITEM_HEAD_SIZE = 8;
/** Type and locale in front of a value. */
const VALUE_HEAD_SIZE = 8;

/** The texts of all meta boxes of a udta box. */
export function readUserData(payload: Uint8Array): UserData {
  const userData: UserData = {};
  for (const { name, data } of readBoxes(payload)) {
    if (name === "meta") Object.assign(userData, readMeta(data));
  }
  return userData;
}

function readMeta(payload: Uint8Array): UserData {
  // QuickTime files leave out version and flags.
  const hasNoFlags = payload.length >= 8 && readAscii(payload, 4, 4) === "hdlr";
  for (const { name, data } of readBoxes(payload.subarray(hasNoFlags ? 0 : 4))) {
    if (name === "ilst") return readItems(data);
  }
  return {};
}

function readItems(list: Uint8Array): UserData {
  const items: UserData = {};
  for (let at = 0; at + ITEM_HEAD_SIZE <= list.length; ) {
    const size = readUint32(list, at);
    if (size < ITEM_HEAD_SIZE) break;
    const name = readAscii(list, at + 4, 4);
    for (const { data } of readBoxes(list.subarray(at + ITEM_HEAD_SIZE, at + size))) {
      items[name] = readAscii(data.subarray(VALUE_HEAD_SIZE));
    }
    at += size;
  }
  return items;
}
