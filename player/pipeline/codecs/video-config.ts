import { generateAV1C, getDPBLenAV1, parseAV1C } from "./av1/av1c.ts";
import {
  avcDecoderConfigToNalu,
  generateAVCC,
  getDPB264,
  onH264PPSNalu,
  onH264SPSNalu,
  parseAVCC,
} from "./h264/avcc.ts";
import {
  generateHVCC,
  getDPBHEVC,
  hevDecoderConfigToNalu,
  hevDecoderConfigToSample,
  onHEVCPPSNalu,
  onHEVCSPSNalu,
  onHEVCVPSNalu,
  parseHVCC,
} from "./hevc/hvcc.ts";
import { isParamSetsReady } from "./shared/param-sets.ts";
import {
  onVVCPPSNalu,
  onVVCSPSNalu,
  onVVCVPSNalu,
  parseBV2C,
  parseQrLC,
  parseVvcC,
  vvcDecoderConfigToNalu,
  vvcDecoderConfigToSample,
} from "./vvc/vvcc.ts";

/**
 * The decoder configuration records of containers, the parameter sets in them and those that come
 * between pictures, and what decoders are configured with. Keeps no state.
 */
export const VideoConfig = {
  isParamSetsReady,

  parseAVCC,
  generateAVCC,
  onH264SPSNalu,
  onH264PPSNalu,
  avcDecoderConfigToNalu,
  getDPB264,

  parseHVCC,
  generateHVCC,
  onHEVCVPSNalu,
  onHEVCSPSNalu,
  onHEVCPPSNalu,
  hevDecoderConfigToNalu,
  hevDecoderConfigToSample,
  getDPBHEVC,

  parseAV1C,
  generateAV1C,
  getDPBLenAV1,

  parseVvcC,
  parseBV2C,
  parseQrLC,
  onVVCVPSNalu,
  onVVCSPSNalu,
  onVVCPPSNalu,
  vvcDecoderConfigToNalu,
  vvcDecoderConfigToSample,
};
