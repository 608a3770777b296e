/** What reports say about the browser and the machine, whatever is played. */

import { CodecType, UserAgentInfo } from "#player/base";
import { isStreamingSupported } from "../net/streaming-support.ts";
import { MediaCapabilities, processorCount } from "../source/capabilities.ts";
import { bit, knownBit, knownFields, type ReportRecord } from "./report-record.ts";

/** Parts of the platform that not every browser has. */
interface ExtendedNavigator extends Navigator {
  connection?: {
    rtt?: number;
    downlink?: number;
    effectiveType?: string;
    saveData?: boolean;
  };
  deviceMemory?: number;
  userAgentData?: { getHighEntropyValues?(hints: string[]): Promise<Record<string, string>> };
}

const navigator: Partial<ExtendedNavigator> = globalThis.navigator ?? {};

/** Hours east of Greenwich. */
export const timeZone = new Date().getTimezoneOffset() / -60;

/** By screen width, height and pixel ratio: iPhones don't tell their model. */
const iPhoneSeries: Record<string, string> = {
  "430_932_3": "15_pro_max/15_plus/14_pro_max",
  "393_852_3": "15_pro/15/14_pro",
  "428_926_3": "14_plus/13_pro_max/12_pro_max",
  "390_844_3": "14/13/13_pro/12/12_pro",
  "375_667_2": "se_3/se_2/8/7/6s/6",
  "375_812_3": "13_mini/12/11_pro/xs/x",
  "414_896_3": "11_pro_max/xs_max",
  "414_896_2": "11/xr",
  "414_736_3": "8_plus/7_plus/6s_plus/6_plus",
  "320_568_2": "se/5c/5s/5",
  "320_480_2": "4s/4",
  "320_480_1": "3gs/3g/1",
};

let support: ReportRecord | undefined;

export function supportFields(): ReportRecord {
  support ??= findSupport();
  return support;
}

function findSupport(): ReportRecord {
  const { TYPE_SUPPORTED, isSupportHW, isSupportSimd, isSupportThreads, wasmSmooth } =
    MediaCapabilities;
  const plays = (codec: CodecType) => bit(MediaCapabilities.isVideoCodecSupported(codec));
  return {
    support_mse: bit(MediaCapabilities.isMSEAvailable()),
    support_aac_mse: bit(TYPE_SUPPORTED.aac),
    support_h264_mse: bit(MediaCapabilities.isMSECodecSupported(CodecType.h264)),
    support_h265_mse: bit(TYPE_SUPPORTED.hevc),
    support_av1_mse: bit(TYPE_SUPPORTED.av1),
    support_aac: plays(CodecType.aac),
    support_h264: plays(CodecType.h264),
    support_h265: plays(CodecType.hevc),
    support_simd: bit(isSupportSimd),
    support_thread: bit(isSupportThreads),
    support_hw: bit(isSupportHW),
    support_change_type: bit(MediaCapabilities.isChangeTypeSupported()),
    support_streaming: bit(isStreamingSupported()),
    hardware_concurrency: processorCount(),
    wasm_dec_smooth: bit(wasmSmooth),
  };
}

export function networkFields(): ReportRecord {
  const { onLine, connection } = navigator;
  return knownFields({
    network_on_line: knownBit(onLine),
    network_rtt: connection?.rtt,
    network_downlink: connection?.downlink,
    network_effective_type: connection?.effectiveType,
    network_save_data: knownBit(connection?.saveData),
  });
}

export function platformFields(): ReportRecord {
  const { platform, platformVersion, name, version, iphone, model } = UserAgentInfo;
  return {
    ...(platformVersion && { platform, platform_version: platformVersion }),
    ...(iphone ? { model: iPhoneModel() } : model && { model }),
    browser_name: name,
    browser_major: version.major || 0,
  };
}

function iPhoneModel(): string {
  const { width, height } = globalThis.screen ?? {};
  return iPhoneSeries[`${width}_${height}_${globalThis.devicePixelRatio}`] ?? "unknown";
}

let hints: ReportRecord = {};

navigator.userAgentData
  ?.getHighEntropyValues?.(["architecture", "bitness", "model", "platform", "platformVersion"])
  .then(({ architecture, bitness, model, platform, platformVersion }) => {
    const told = { architecture, bitness, model, platform, platform_version: platformVersion };
    hints = Object.fromEntries(Object.entries(told).filter(([, value]) => Boolean(value)));
  })
  // Browsers may refuse: reports go without.
  .catch(() => undefined);

/** What the browser says when it is asked; empty until it has answered. */
export function hintFields(): ReportRecord {
  return hints;
}

export function screenFields(): ReportRecord {
  const { width, height, colorDepth } = globalThis.screen ?? {};
  return knownFields({
    screen_w: width,
    screen_h: height,
    screen_color_depth: colorDepth,
    device_pixel_ratio: globalThis.devicePixelRatio || 1,
  });
}

export function deviceMemory(): number | undefined {
  return navigator.deviceMemory;
}

/** Absent where nobody steers the browser. */
export function webdriver(): 1 | undefined {
  return navigator.webdriver ? 1 : undefined;
}

export function onLine(): 0 | 1 | undefined {
  return knownBit(navigator.onLine);
}
