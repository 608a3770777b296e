import { isRecord, readPack, type TextPack } from "./messages.ts";

export type Messages = TextPack | readonly TextPack[];

export function asList(messages: Messages): readonly TextPack[] {
  return isList(messages) ? messages : [messages];
}

function isList(messages: Messages): messages is readonly TextPack[] {
  return Array.isArray(messages);
}

/** The given packs, followed by the one that an earlier start kept in local storage. */
export function withKeptPack(messages: Messages, storageKey: string): TextPack[] {
  const packs = [...asList(messages)];
  if (!storageKey) return packs;
  try {
    const kept = readPack(JSON.parse(localStorage.getItem(storageKey) ?? "{}"));
    if (
      kept?.timestamp &&
      kept.language?.length &&
      kept.textList?.length &&
      !hostHolds(storageKey, kept.timestamp)
    ) {
      packs.push(kept);
    }
  } catch (error) {
    console.log("initLanguage 初始化错误", error);
  }
  return packs;
}

/** The host page may bring the same pack, as new or newer, in a global named like the key. */
function hostHolds(storageKey: string, timestamp: number): boolean {
  const global: unknown = Reflect.get(globalThis, storageKey);
  return isRecord(global) && typeof global.timestamp === "number" && global.timestamp >= timestamp;
}

export function keepPack(pack: TextPack, storageKey: string): void {
  if (!pack.timestamp || !storageKey) return;
  try {
    localStorage.setItem(storageKey, JSON.stringify(pack));
  } catch (error) {
    // A full store costs the next start a download, not this one its texts.
    console.warn("The text pack could not be kept.", error);
  }
}
