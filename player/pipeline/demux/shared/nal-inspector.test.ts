import { expect, test } from "vitest";
import { Logger } from "#logging";
import { CodecType } from "#player/base";
import { createParamSets } from "../../codecs/shared/param-sets.ts";
import type { SeiMessage } from "../../records/samples.ts";
import { NalInspector, newNalInfo } from "./nal-inspector.ts";

function inspect(codecType: CodecType, unit: number[], detectNaluStartCode = false) {
  const config = { maxAudioFramesDrift: 5, maxRemuxBufferSec: 1, detectNaluStartCode };
  const info = newNalInfo(Uint8Array.from(unit));
  const sei: SeiMessage[] = [];
  const sets = createParamSets();
  new NalInspector(new Logger(), config, "test").inspect(info, codecType, sei, [], sets);
  return { ...info, data: [...info.data], sei, sets };
}

test.each([
  [CodecType.h264, [0x65, 0x88], 5, true],
  [CodecType.h264, [0x41, 0x9a], 1, false],
  [CodecType.hevc, [0x2a, 0x01], 21, true],
  [CodecType.hevc, [0x20, 0x01], 16, false],
  [CodecType.qrx4, [0x26, 0x01], 19, true],
  [CodecType.vvc, [0x00, 0x41], 8, true],
  [CodecType.vvc, [0x00, 0x49], 9, false],
])("%s unit %j has type %i, key picture: %s", (codecType, unit, naluType, keyframe) => {
  expect(inspect(codecType, unit)).toMatchObject({ naluType, keyframe });
});

test("a start code inside a unit is cut only when that is asked for", () => {
  const vps = [0x40, 0x01, 0x0c, 0x01];
  const unit = [0, 0, 1, ...vps];
  expect(inspect(CodecType.hevc, unit, true)).toMatchObject({ naluType: 32, data: vps });
  expect(inspect(CodecType.hevc, unit)).toMatchObject({ naluType: 0, data: unit });
});

test("changed sets and messages are found", () => {
  const pps = inspect(CodecType.vvc, [0x00, 0x81, 0x00, 0x00]);
  expect(pps).toMatchObject({ naluType: 16, psUpdated: true });
  expect(pps.sets.vvc.ppsList).toHaveLength(1);
  const { sei } = inspect(CodecType.hevc, [0x4e, 0x01, 0x05, 0x02, 0xaa, 0xbb, 0x80]);
  expect(sei).toEqual([{ type: 5, data: Uint8Array.of(0xaa, 0xbb) }]);
});
