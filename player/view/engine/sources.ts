/*
 * Recognises what kind of source was given and reshapes it for whoever plays it. For the kernel,
 * `toKernelSource` takes a manifest out of a live feed and, on mobile, adds the HLS address. For a
 * host app's player, `NativeSourceParser` parses text where it can and tells live from on-demand
 * by the shape of the manifest, or by the ending of a plain address. Nothing here keeps state.
 */
import { isRecord } from "#player/base";
import type { KernelSource } from "#player/kernel";
import type { PlayerSettings, PlayerSource } from "../base/options.ts";

/** What is played: the configuration may bring the source too. */
export function sourceOf({
  src,
  config,
}: Pick<PlayerSettings, "src" | "config">): PlayerSource | undefined {
  // An empty `src` counts as none and gives way to the configuration's.
  return src || config?.src;
}

/** One live stream, under all the addresses that its service offers. */
interface LiveFeedSource {
  liveStreamId: string;
  liveAdaptiveManifest?: object[];
  multiResolutionPlayUrls?: LiveResolution[];
  playUrls?: LiveAddress[];
  hlsPlayUrl?: string;
}

interface LiveResolution {
  name?: string;
  type?: string;
  defaultSelect?: boolean;
  urls?: LiveAddress[];
}

interface LiveAddress {
  url: string;
}

/**
 * Needs an id and, besides, at least one filled list or an HLS address; empty lists count for
 * nothing.
 */
export function isLiveFeedSource(source: unknown): source is LiveFeedSource {
  if (!isRecord(source) || !source.liveStreamId) return false;
  const lists = [source.liveAdaptiveManifest, source.multiResolutionPlayUrls, source.playUrls];
  return lists.some(isFilledList) || Boolean(source.hlsPlayUrl);
}

/** What the kernel plays of a live feed. Plain `playUrls` are for host apps only. */
export function toKernelSource(feed: LiveFeedSource, isMobile: boolean): KernelSource | undefined {
  const manifest = toLiveManifest(feed);
  const { hlsPlayUrl } = feed;
  // Off mobile the HLS address is left out, so a feed with that alone gives undefined.
  if (!isMobile || !hlsPlayUrl) return manifest;
  return manifest ? [{ src: manifest }, { src: hlsPlayUrl }] : hlsPlayUrl;
}

function toLiveManifest(feed: LiveFeedSource): object | undefined {
  const { liveAdaptiveManifest, multiResolutionPlayUrls } = feed;
  if (liveAdaptiveManifest?.length) return liveAdaptiveManifest[0];
  if (!multiResolutionPlayUrls?.length) return undefined;
  // Ids are given before entries without an address drop out, so they stay positions in the feed's
  // list: of three with the middle one empty, 0 and 2 remain.
  const representation = multiResolutionPlayUrls
    .map(({ name, type, defaultSelect, urls }, id) => ({
      id,
      url: urls?.[0]?.url,
      name,
      bitrate: 0,
      qualityType: type,
      defaultSelect,
    }))
    .filter(({ url }) => url);
  return { version: "1", adaptationSet: { representation } };
}

/** What a host app's own player takes. */
export interface HostPlayerSource {
  isLive: boolean;
  src: object;
}

/** Nothing for what it doesn't know. */
export function NativeSourceParser(source: unknown): HostPlayerSource | undefined {
  if (!source) return undefined;
  if (typeof source !== "string") return fromManifest(source);
  const manifest = parseJson(source);
  // JSON never yields undefined, so undefined means that the text isn't JSON and is to be taken as
  // an address.
  if (manifest !== undefined) return fromManifest(manifest);
  return extensionOf(source) === ".flv"
    ? { isLive: true, src: { liveStreamId: "", playUrls: [{ url: source }] } }
    : { isLive: false, src: [{ url: source }] };
}

function fromManifest(manifest: unknown): HostPlayerSource | undefined {
  if (!isRecord(manifest)) return undefined;
  if (VodManifestCheck(manifest)) return { isLive: false, src: manifest };
  if (LiveManifestCheck(manifest))
    return { isLive: true, src: { liveStreamId: "", liveAdaptiveManifest: [manifest] } };
  return isLiveFeedSource(manifest) ? { isLive: true, src: manifest } : undefined;
}

function VodManifestCheck({ adaptationSet }: Record<string, unknown>): boolean {
  return (
    isFilledList(adaptationSet) &&
    adaptationSet.every((set) => isRecord(set) && isFilledList(set.representation))
  );
}

/**
 * `version` need only exist, but every entry needs a truthy `url`, `bitrate` and `qualityType`: a
 * single bitrate of 0 fails the whole manifest.
 */
function LiveManifestCheck(manifest: Record<string, unknown>): boolean {
  const { adaptationSet } = manifest;
  if (!Object.hasOwn(manifest, "version") || !isRecord(adaptationSet)) return false;
  const { representation } = adaptationSet;
  return (
    isFilledList(representation) &&
    representation.every(
      (entry) => isRecord(entry) && entry.url && entry.bitrate && entry.qualityType,
    )
  );
}

/** With its dot, in lower case; empty when the address has none. */
export function extensionOf(address: string): string {
  // The ending must run up to the end, a `?` or a `#`. In `/b.d/a.FLV?x=1` the first dot is passed
  // over, as a slash follows, and `.flv` comes out.
  return /\.[^./\\?#]+(?=$|[?#])/.exec(address)?.[0].toLowerCase() ?? "";
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function isFilledList(value: unknown): value is unknown[] {
  return Array.isArray(value) && value.length > 0;
}
