import { InstanceCounter } from "#player/kernel";
import { getCookie, newDeviceId } from "#telemetry";
import { packageLogger } from "./log.ts";

const TAG = "did";
const DEVICE_KEY = "vesk_player_device_id";
/** Where the usage log keeps its own id of this device. */
const deviceCookies = ["did", "_did", "sondrel_did"];

/** Numbers players through all pages that share a local storage, so that the log tells them apart. */
export const PlayerIdCounter = new InstanceCounter("vesk-player-id");

/** Kept as plain text, which is what others read. */
export function getPlayerDeviceId(): string {
  let id = readCookies();
  try {
    if (id) localStorage.setItem(DEVICE_KEY, id);
    else {
      id = localStorage.getItem(DEVICE_KEY)?.trim() ?? "";
      packageLogger.i(TAG, "generate deviceId from ls", id);
    }
    if (!id) {
      id = generateDeviceId();
      localStorage.setItem(DEVICE_KEY, id);
    }
  } catch (error) {
    packageLogger.e(TAG, "generate deviceId from ls err", error);
  }
  return id || generateDeviceId();
}

export function storePlayerDeviceId(id: string): void {
  try {
    localStorage.setItem(DEVICE_KEY, id);
  } catch (error) {
    packageLogger.e(TAG, "the page's device id can't be kept", error);
  }
}

export function generateDeviceId(): string {
  try {
    const id = newDeviceId();
    packageLogger.i(TAG, "generate nanoId", id);
    return id;
  } catch {
    return "web_did_generation_failed";
  }
}

function readCookies(): string {
  try {
    const ids = deviceCookies.map((name) => getCookie(name, undefined, true)?.trim());
    const id = ids.find(Boolean) ?? "";
    if (id) packageLogger.i(TAG, "generate deviceId from cookie", id);
    return id;
  } catch (error) {
    packageLogger.e(TAG, "generate deviceId from cookie err", error);
    return "";
  }
}

let lastClientId = 0;

/** The id of an element that got none. */
export function nextClientId(): string {
  lastClientId = lastClientId === 0 ? Date.now() : lastClientId + 1;
  return `c-${lastClientId}`;
}

// Others look for the id before there is a player.
if (typeof document !== "undefined") getPlayerDeviceId();
