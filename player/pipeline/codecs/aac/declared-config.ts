import { readUserAgent } from "#player/base";
import { AacObjectType, type AudioConfig } from "./object-types.ts";

/** From 24000 Hz down, a stream without further notice is taken for the core of HE-AAC. */
const FIRST_LOW_RATE_INDEX = 6;
/** Indexes between a rate and its double. */
const OCTAVE = 3;

interface Declaration {
  /** AudioSpecificConfig. */
  config: number[];
  objectType: AacObjectType;
  extensionIndex: number;
}

/**
 * What a media-source buffer is told about an AAC stream. HE-AAC declared for plain AAC plays too,
 * and lets the stream change to HE-AAC without a new buffer; some browsers want the exact type.
 */
export function chooseDeclaration(config: AudioConfig, manifestCodec = ""): Declaration {
  const { sampleingIndex: index, chanelConfig: channels } = config;
  const browser = readUserAgent().toLowerCase();
  const isLowRate = index >= FIRST_LOW_RATE_INDEX;
  if (browser.includes("firefox")) {
    return isLowRate ? declareHeAac(config, index - OCTAVE) : declareAacLc(config);
  }
  if (browser.includes("android")) return declareAacLc(config);

  const saysHeAac = /mp4a\.40\.(29|5)/.test(manifestCodec);
  if (saysHeAac || (!manifestCodec && isLowRate)) {
    // The highest rates have no double.
    return declareHeAac(config, Math.max(0, index - OCTAVE));
  }
  const isMono = channels === 1;
  const saysAacLc = manifestCodec.includes("mp4a.40.2");
  const staysPlain = (isLowRate && isMono) || browser.includes("vivaldi");
  const isPlain = manifestCodec ? saysAacLc && staysPlain : isMono;
  return isPlain ? declareAacLc(config) : declareHeAac(config, index);
}

function declareAacLc({ sampleingIndex, chanelConfig }: AudioConfig): Declaration {
  const objectType = AacObjectType.AOT_AAC_LC;
  const bits = (objectType << 11) | (sampleingIndex << 7) | (chanelConfig << 3);
  return { config: [bits >> 8, bits & 0xff], objectType, extensionIndex: sampleingIndex };
}

/** The form with explicit signalling: behind the core's rate stand the output rate and its type. */
function declareHeAac(
  { sampleingIndex, chanelConfig }: AudioConfig,
  extensionIndex: number,
): Declaration {
  const objectType = AacObjectType.AOT_SBR;
  const bits =
    (objectType << 27) |
    (sampleingIndex << 23) |
    (chanelConfig << 19) |
    (extensionIndex << 15) |
    (AacObjectType.AOT_AAC_LC << 10);
  const config = [bits >>> 24, (bits >> 16) & 0xff, (bits >> 8) & 0xff, bits & 0xff];
  return { config, objectType, extensionIndex };
}
