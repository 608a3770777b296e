/*
 * Answers which codecs, containers and decoders can be used in this browser. A question about a
 * codec becomes a list of MIME types, of which one accepted type is enough, and a probe that
 * throws counts as a no. The table for source buffers is filled once while the module loads, and
 * `findDecoder` reads it to choose a decoder. The HEVC play test reports later through
 * `playHEVCTest`, so answers that go through `isHevcVetoed` can change while the table stays as it
 * was.
 */
import { CodecType, Decoder, MediaBox, UserAgentInfo, VideoDefinition } from "#player/base";
import { probeWebGL } from "#player/decode";
import type { TypeSupported } from "#player/pipeline";
import { boxProbes, codecProbes } from "./codec-probes.ts";
import type { Level } from "./level.ts";
import type { CodecCompatibility } from "./media-desc.ts";
import { findMediaSource, findSourceBuffer } from "./media-source-class.ts";

/** Software decoding needs this many to be smooth. */
const MIN_PROCESSORS_FOR_WASM = 6;
/** The longer side of the largest picture that is not 4K. */
const MAX_FHD_SIDE = 1920;

/** Browsers whose answers about codecs are not to be trusted. */
const isLegacy =
  UserAgentInfo.msie === true || (UserAgentInfo.msedge === true && UserAgentInfo.windows === true);
/**
 * Firefox is still asked about other codecs; only HEVC is refused there, whatever it claims.
 */
const hasNoHevc = isLegacy || UserAgentInfo.firefox === true;

export type HevcTestResult = Record<"fhd" | "4k", boolean>;

/** What this browser can play. Answers that can't change are found once for each page. */
export const MediaCapabilities = {
  /** Whether the element really decoded HEVC; absent while nobody has tried. */
  playHEVCTest: undefined as HevcTestResult | undefined,

  isMSEAvailable: once(() => {
    // The methods are looked up on the prototype, so no buffer has to be made for the question.
    const buffer = findSourceBuffer()?.prototype;
    if (!findMediaSource() || !buffer || !("appendBuffer" in buffer && "remove" in buffer))
      return false;
    return !UserAgentInfo.mobile || canAttachMediaSource();
  }),

  /** Media-source playback works, at least for H.264. */
  isMSECodecCapabilityNormal(): boolean {
    return MediaCapabilities.isMSEAvailable() && MediaCapabilities.TYPE_SUPPORTED.h264 === true;
  },

  isSupported(codec: CodecType = CodecType.h264): boolean {
    return MediaCapabilities.isMSECodecSupported(codec) && MediaCapabilities.isMSEAvailable();
  },

  isMSECodecSupported(
    codec: CodecType = CodecType.h264,
    definition: VideoDefinition = VideoDefinition.FHD,
    hdr = false,
  ): boolean {
    // Legacy browsers are not asked about codecs: H.264 is assumed and the rest refused, whatever
    // the definition or `hdr`.
    if (isLegacy) return codec === CodecType.h264 && MediaCapabilities.isMSEAvailable();
    // Comes before the probes, so that a known failure beats the browser's own claim.
    if (isHevcVetoed(codec, definition)) return false;
    // The method can be passed without its object because it names `MediaCapabilities` and doesn't
    // use `this`. A codec without probes, such as qrx3, gives an empty list and so false.
    return codecProbes(codec, definition, hdr).some(MediaCapabilities.isMSECodecStrSupported);
  },

  /** The same for an address that the element plays by itself. */
  isVideoCodecSupported(
    codec: CodecType = CodecType.h264,
    definition: VideoDefinition = VideoDefinition.FHD,
    hdr = false,
  ): boolean {
    if (isLegacy) return codec === CodecType.h264;
    if (isHevcVetoed(codec, definition)) return false;
    return codecProbes(codec, definition, hdr).some(canElementPlay);
  },

  isVideoBoxSupported(box: MediaBox = MediaBox.mp4): boolean {
    // An unknown container gets the benefit of the doubt, while a known one without MIME types,
    // such as webrtc, has nothing to ask about and is refused.
    return box === MediaBox.unknown || boxProbes(box).some(canElementPlay);
  },

  isVideoCodecStrSupportedInMp4(codecs: string, kind = ""): boolean {
    return canElementPlay(`${kind || "video"}/mp4;codecs="${codecs}"`);
  },

  isMSECodecStrSupportedInMp4(codecs: string, kind = ""): boolean {
    return MediaCapabilities.isMSECodecStrSupported(`${kind || "video"}/mp4;codecs="${codecs}"`);
  },

  isMSECodecStrSupported(mime: string): boolean {
    // The comparison with `true` turns a missing class or a missing `isTypeSupported` into false.
    return attempt(() => findMediaSource()?.isTypeSupported?.(mime) === true);
  },

  isWebRTCSupported(): boolean {
    return "RTCPeerConnection" in globalThis && "RTCRtpTransceiver" in globalThis;
  },

  /** Source buffers can go on with another codec. */
  isChangeTypeSupported: once(() => "changeType" in (findSourceBuffer()?.prototype ?? {})),

  getVideoCodecCompatibilityByCodec(
    codec: CodecType,
    definition: VideoDefinition = VideoDefinition.FHD,
    hdr = false,
  ): CodecCompatibility {
    const { decoder, isFast } = findDecoder(codec, definition, hdr);
    const isBuiltIn = decoder === Decoder.buildin;
    // The table dates from the loading of the module, so a play test that has failed since is
    // applied here: HEVC that the table gives to the built-in decoder goes to WebAssembly.
    return {
      decoder: isBuiltIn && isHevcVetoed(codec, definition) ? Decoder.wasm : decoder,
      smooth: decoder !== Decoder.unsupported && isFast,
      mix: isBuiltIn && MediaCapabilities.isChangeTypeSupported(),
    };
  },

  getPlayTestDefinition({
    width,
    height,
    qualityType,
  }: Pick<Level, "width" | "height" | "qualityType">): "fhd" | "4k" {
    // The size counts only if both sides are known. Comparing the longer side treats upright video
    // like any other: 1080 by 1920 gives 1920, which is not above the limit, so it is "fhd".
    const isLarge =
      width !== undefined && height !== undefined
        ? Math.max(width, height) > MAX_FHD_SIDE
        : qualityType.toLowerCase().includes("4k");
    return isLarge ? VideoDefinition.UHD_4K : VideoDefinition.FHD;
  },

  // A getter, because `hasSimd` is a constant further down that can't be read yet while this
  // object is being made.
  get isSupportSimd(): boolean {
    return hasSimd();
  },

  get isSupportThreads(): boolean {
    return hasThreads();
  },

  /** Software decoding can keep up with the picture. */
  get wasmSmooth(): boolean {
    return isWasmSmooth();
  },

  get isSupportHW(): boolean {
    return probeWebGL().performance;
  },

  /** What source buffers take, as the browser says before anything was tried. */
  get TYPE_SUPPORTED(): Readonly<TypeSupported> {
    return typeSupported;
  },
};

/** 0 where the browser doesn't tell. */
export function processorCount(): number {
  // An unknown count fails the checks for 2 and for 6 processors alike, so it is taken for a slow
  // machine.
  return globalThis.navigator?.hardwareConcurrency ?? 0;
}

const hasSimd = once(() =>
  // A function of i8x16.splat and i8x16.popcnt.
  isValidModule(
    "00 61 73 6D 01 00 00 00 01 05 01 60 00 01 7B 03 02 01 00 0A 0A 01 08 00 41 00 FD 0F FD 62 0B",
  ),
);

const hasThreads = once(() =>
  attempt(() => {
    const { port1, port2 } = new MessageChannel();
    // Throws where `SharedArrayBuffer` is missing or the page may not share memory, as without
    // cross-origin isolation; `attempt` turns that into false.
    port1.postMessage(new SharedArrayBuffer(1));
    port1.close();
    port2.close();
    // A function of i32.atomic.load, from a shared memory.
    return isValidModule(
      "00 61 73 6D 01 00 00 00 01 04 01 60 00 00 03 02 01 00 05 04 01 03 01 01 0A 0B 01 09 00 41 00 FE 10 02 00 1A 0B",
    );
  }),
);

/**
 * All three conditions must hold: with 4 processors the answer is false even if WebGL and threads
 * are there.
 */
const isWasmSmooth = once(
  () =>
    MediaCapabilities.isSupportHW && hasThreads() && processorCount() >= MIN_PROCESSORS_FOR_WASM,
);

/** Only asked, never played. */
const probeElement = globalThis.document?.createElement("video");

/**
 * Has to come after `MediaCapabilities` and `probeElement`. The methods called here must not read
 * `TYPE_SUPPORTED`, which would throw until the whole table is finished.
 */
const typeSupported: Readonly<TypeSupported> = {
  mpeg: MediaCapabilities.isMSECodecStrSupported("audio/mpeg"),
  mp3: MediaCapabilities.isMSECodecSupported(CodecType.mp3),
  opus: MediaCapabilities.isMSECodecSupported(CodecType.opus),
  aac: MediaCapabilities.isMSECodecSupported(CodecType.aac),
  hevc: MediaCapabilities.isMSECodecSupported(CodecType.hevc),
  hevc4k: MediaCapabilities.isMSECodecSupported(CodecType.hevc, "4k"),
  hevcHdr: MediaCapabilities.isMSECodecSupported(CodecType.hevc, "fhd", true),
  hevcHdr4k: MediaCapabilities.isMSECodecSupported(CodecType.hevc, "4k", true),
  av1: MediaCapabilities.isMSECodecSupported(CodecType.av1),
  av14k: MediaCapabilities.isMSECodecSupported(CodecType.av1, "4k"),
  av1Hdr: MediaCapabilities.isMSECodecSupported(CodecType.av1, "fhd", true),
  av1Hdr4k: MediaCapabilities.isMSECodecSupported(CodecType.av1, "4k", true),
  h264: MediaCapabilities.isMSECodecSupported(CodecType.h264),
  h2644k: MediaCapabilities.isMSECodecSupported(CodecType.h264, "4k"),
  h264Hdr: MediaCapabilities.isMSECodecSupported(CodecType.h264, "fhd", true),
  h264Hdr4k: MediaCapabilities.isMSECodecSupported(CodecType.h264, "4k", true),
};

function findDecoder(
  codec: CodecType,
  definition: VideoDefinition,
  hdr: boolean,
): { decoder: Decoder; isFast: boolean } {
  // The ending of a name in the table: 4K with `hdr` gives "Hdr4k", so HEVC is looked up as
  // `hevcHdr4k`. `as const` lets the compiler check that such names exist.
  const key = `${hdr ? "Hdr" : ""}${definition === VideoDefinition.UHD_4K ? "4k" : ""}` as const;
  const hasTwoProcessors = processorCount() >= 2;
  switch (codec) {
    case CodecType.h264:
      return { decoder: builtIn(typeSupported[`h264${key}`]), isFast: true };
    case CodecType.av1:
      return { decoder: builtIn(typeSupported[`av1${key}`]), isFast: hasTwoProcessors };
    case CodecType.hevc: {
      if (!typeSupported[`hevc${key}`])
        return { decoder: Decoder.unsupported, isFast: isWasmSmooth() };
      // Safari counts as fast even when it reports fewer than two processors.
      return {
        decoder: builtIn(!hasNoHevc),
        isFast: hasTwoProcessors || UserAgentInfo.safari === true,
      };
    }
    case CodecType.qrx3:
    case CodecType.qrx4:
    case CodecType.qrx5:
    case CodecType.qrx6:
    case CodecType.vvc:
    case CodecType.qrx30:
    case CodecType.bvc2: {
      // The browser isn't asked about these codecs. WebAssembly alone decides whether they can be
      // decoded, and `isFast` tells separately whether that will be smooth.
      const decoder = "WebAssembly" in globalThis ? Decoder.wasm : Decoder.unsupported;
      return { decoder, isFast: isWasmSmooth() };
    }
    default:
      return { decoder: Decoder.unsupported, isFast: false };
  }
}

function builtIn(isSupported: boolean | undefined): Decoder {
  return isSupported ? Decoder.buildin : Decoder.unsupported;
}

/** The browser claims to play HEVC, and is known not to. */
function isHevcVetoed(codec: CodecType, definition: VideoDefinition): boolean {
  if (codec !== CodecType.hevc) return false;
  const size = definition === VideoDefinition.UHD_4K ? "4k" : "fhd";
  // Only an explicit false counts. Before a play test has reported, the lookup gives undefined and
  // the browser's claim stands.
  return hasNoHevc || MediaCapabilities.playHEVCTest?.[size] === false;
}

function canElementPlay(mime: string): boolean {
  // "maybe" is accepted as well as "probably". Without a document there is no `probeElement`, so
  // the call throws and the answer is false.
  return attempt(() => probeElement.canPlayType(mime) !== "");
}

/** Some mobile browsers have the classes, and fail when they are used. */
function canAttachMediaSource(): boolean {
  return attempt(() => {
    const Source = findMediaSource();
    if (!Source) return false;
    const video = document.createElement("video");
    const address = URL.createObjectURL(new Source());
    video.src = address;
    // Reaching this line is the proof, since a throw before it becomes false in `attempt`. The
    // element lets go of the address before it is revoked.
    video.removeAttribute("src");
    URL.revokeObjectURL(address);
    return true;
  });
}

function isValidModule(hexadecimal: string): boolean {
  const bytes = hexadecimal.split(" ").map((byte) => Number.parseInt(byte, 16));
  // `validate` runs nothing; it answers false for bytes with instructions that the browser doesn't
  // know. Without WebAssembly the call throws, which also gives false.
  return attempt(() => WebAssembly.validate(Uint8Array.from(bytes)));
}

/** What throws is not supported. */
function attempt(probe: () => boolean): boolean {
  try {
    return probe();
  } catch {
    return false;
  }
}

function once<Value>(find: () => Value): () => Value {
  let found: { value: Value } | undefined;
  return () => {
    // The wrapping object makes false and undefined count as found, so they aren't searched for
    // again. If `find` throws, nothing is kept and the next call tries anew.
    found ??= { value: find() };
    return found.value;
  };
}
