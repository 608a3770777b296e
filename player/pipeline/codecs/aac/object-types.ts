/** Numbers and rates of ISO/IEC 14496-3. */

export enum AacObjectType {
  AOT_NULL = 0,
  AOT_AAC_MAIN = 1,
  AOT_AAC_LC = 2,
  AOT_AAC_SSR = 3,
  AOT_AAC_LTP = 4,
  AOT_SBR = 5,
  AOT_AAC_SCALABLE = 6,
  AOT_PS = 29,
  AOT_ER_AAC_ELD = 39,
}

/** Hz, by samplingFrequencyIndex. */
export const samplingRates: readonly number[] = [
  96000, 88200, 64000, 48000, 44100, 32000, 24000, 22050, 16000, 12000, 11025, 8000, 7350,
];

export const SAMPLES_PER_FRAME = 1024;

export interface AudioConfig {
  objectType: number;
  sampleingIndex: number;
  chanelConfig: number;
}
