/*
 * Builds the JSON text in which log records go to a collector. Each log's value is joined with a
 * description of the page and made a string of its own, then set beside facts on the user, app,
 * device and screen. These come from the base info and the browser and are read anew for each
 * envelope, while the page's identity stays.
 */
import { getNetworkCode, getNetworkInformation, maskAddresses, parseUserAgent } from "#telemetry";
import { DESKTOP, type LogBaseInfo } from "./log-base-info.ts";

export const PlayerLogKey = {
  SUMMARY: "XQ_WEB_SUMMARY",
  REALTIME: "XQ_WEB_REALTIME",
  DOWNLOAD: "XQ_WEB_DOWNLOAD",
  EVENT: "XQ_WEB_EVENT",
} as const;

export type PlayerLogKey = (typeof PlayerLogKey)[keyof typeof PlayerLogKey];

export interface PlayerLog {
  key: PlayerLogKey;
  value: object;
}

/** As the collectors know it; the system itself tells it west of Greenwich in another form. */
const TIME_ZONE = /GMT\+\d+/.exec(new Date().toString())?.[0] ?? "";

/**
 * Made on first use and kept while the module lives, so envelopes of one page load share it and a
 * reload brings another.
 */
let pageIdentity: string | undefined;

/** The text that a collector takes. Addresses in it open no file. */
export function buildEnvelope(
  base: LogBaseInfo,
  logs: readonly PlayerLog[],
  incrementId: number,
): string {
  // All records of one envelope carry the same `incrementId`. `url_package` comes last and so
  // replaces a field of that name in the log.
  const records = logs.map(({ key, value }) => ({
    client_timestamp: Date.now(),
    client_increment_id: incrementId,
    session_id: base.sessionId,
    time_zone: TIME_ZONE,
    stat_package: {
      custom_stat_event: {
        key,
        value: JSON.stringify({ ...value, url_package: describePage() }),
      },
    },
  }));
  // Masked as finished text, so that one pass covers the log values and the common part alike.
  return maskAddresses(JSON.stringify({ common: buildCommon(base), logs: records }));
}

function buildCommon(base: LogBaseInfo) {
  const { os, model } = parseUserAgent();
  // `||` passes over an empty type as well as an absent one.
  const network = base.networkType || getNetworkInformation()?.effectiveType || "unknown";
  return {
    identity_package: {
      device_id: base.deviceId,
      global_id: base.globalId,
      user_id: base.userId,
    },
    app_package: {
      language: navigator.language,
      platform: base.platform,
      container: base.platform === DESKTOP ? "WEB" : "H5",
      package_name: base.packageName,
      product_name: base.productName,
      version_name: base.versionName,
      channel: base.channel,
    },
    device_package: { os_version: os.version, model, ua: navigator.userAgent },
    need_encrypt: false,
    sdk_version: "",
    h5_extra_attr: JSON.stringify(describeScreen(base)),
    global_attr: "{}",
    network_package: { type: getNetworkCode(network) },
    sub_biz: base.subBiz,
    service_name: "VeskPlayerWeb",
  };
}

function describeScreen({ versionName }: LogBaseInfo) {
  // A ratio that rounds to 0 becomes 1. A screen of 1536 by 864 at 1.25 is told as 1920x1080.
  const ratio = Number(devicePixelRatio.toFixed(3)) || 1;
  const { width, height } = screen;
  return {
    sdk_name: "",
    sdk_version: "",
    sdk_bundle: "",
    app_version_name: versionName,
    resolution: `${Math.floor(width * ratio)}x${Math.floor(height * ratio)}`,
    screen_width: Math.floor(width),
    screen_height: Math.floor(height),
    device_pixel_ratio: ratio,
    domain: location.origin,
    fromIframe: window !== window.top,
  };
}

function describePage() {
  pageIdentity ??= crypto.randomUUID();
  // Masked before it is taken apart: a value by itself is no longer known as one of an address.
  const page = maskAddresses(location.href);
  // `new URL` throws on anything but an address, so the masked text must still be one. Where a
  // parameter occurs twice, `params` keeps the last value.
  return {
    identity: pageIdentity,
    page,
    hostname: location.hostname,
    page_type: 2,
    params: Object.fromEntries(new URL(page).searchParams),
  };
}
