import { expect, test } from "vitest";
import { Logger } from "#logging";
import { DemuxerType, EngineEmitter, ErrorDetails, type ErrorRecord, KEvents } from "#player/base";
import type { SampleRemuxer, TrackTimes } from "../../contracts.ts";
import type { PipelineEvents } from "../../records/payloads.ts";
import type { AudioSample, VideoSample } from "../../records/samples.ts";
import type { RemuxConfig, TransmuxData } from "../../records/settings.ts";
import type { AudioTrack } from "../../records/tracks.ts";
import { BaseDemuxer } from "./base-demuxer.ts";

/** Takes samples as they are, in milliseconds. */
class SampleDemuxer extends BaseDemuxer {
  protected readonly demuxerType = DemuxerType.TS;

  protected take(): void {}

  add(video: VideoSample[], audio: AudioSample[] = []): this {
    for (const sample of video) this.pushVideoSample(sample);
    this.audioTrack.samples.push(...audio);
    return this;
  }

  remux(flush = false): void {
    this.remuxTracks(flush);
  }

  get tracks() {
    return { video: this.videoTrack, audio: this.audioTrack };
  }
}

const times = (time: number) => ({ dts: time, pts: time, originDTS: time, originPTS: time });
const picture = (time: number, key = time === 0): VideoSample => {
  return { ...times(time), cts: 0, key, units: [], size: 0 };
};
const sound = (time: number): AudioSample => ({ ...times(time), unit: new Uint8Array(4) });
const each = <Sample>(count: number, step: number, make: (time: number) => Sample) =>
  Array.from({ length: count }, (_, i) => make(i * step));

interface Setting {
  config?: Partial<RemuxConfig>;
  data?: Partial<TransmuxData>;
  last?: TrackTimes;
}

function create({ config, data, last = {} }: Setting = {}) {
  /** Whether each remux was a flush. */
  const calls: boolean[] = [];
  const sounds: AudioTrack[] = [];
  const errors: ErrorRecord[] = [];
  const emitter = new EngineEmitter<PipelineEvents>();
  emitter.on(KEvents.ERROR, (error) => errors.push(error));
  const remuxer: SampleRemuxer = {
    iSGenerated: false,
    remux: (audio, _video, _timeOffset, _contiguous, _accurate, flush = false) => {
      calls.push(flush);
      sounds.push(audio);
    },
    flush: () => undefined,
    resetTimeStamp: () => {},
    resetInitSegment: () => {},
    getLastDTS: () => last,
    getLastPTS: () => ({}),
    computeInitPTSDTS: () => ({ initPTS: 0, initDTS: 0 }),
    destroy: () => {},
  };
  const settings = { maxAudioFramesDrift: 5, maxRemuxBufferSec: 1, ...config };
  const demuxer = new SampleDemuxer(new Logger(), emitter, remuxer, settings, {});
  demuxer.resetInitSegment({ remuxId: 1, hasVideo: true, hasAudio: true, ...data });
  Object.assign(demuxer.tracks.audio, { samplerate: 44100, configParsed: true });
  return { demuxer, calls, errors, sounds };
}

const limited = { enableRemuxBufferSecLimit: true };

test.each<[string, Setting, VideoSample[], AudioSample[], boolean[]]>([
  ["enough of both", {}, each(3, 40, picture), [sound(0)], [false]],
  ["too few pictures", {}, each(2, 40, picture), [sound(0)], []],
  ["much sound without pictures", { config: limited }, [], each(48, 23, sound), [true]],
  [
    "two groups of a live stream",
    { config: { ...limited, isLive: true } },
    [picture(0), picture(40, true)],
    [],
    [true],
  ],
  ["one track far behind", { last: { video: 9, audio: 3 } }, each(9, 40, picture), [], [false]],
  ["one track a little behind", { last: { video: 9, audio: 5 } }, each(9, 40, picture), [], []],
  [
    "less than the least batch",
    { config: { minRemuxSec: 2 } },
    each(38, 40, picture),
    each(60, 23, sound),
    [],
  ],
])("%s", (_, setting, video, audio, calls) => {
  const collected = create(setting);
  collected.demuxer.add(video, audio).remux();
  expect(collected.calls).toEqual(calls);
  if (calls.length > 0) return;
  collected.demuxer.remux(true);
  expect(collected.calls).toEqual([true]);
});

test("without any track there is an error for each remux", () => {
  const { demuxer, errors, calls } = create({
    config: { videoEnabled: false, audioEnabled: false },
  });
  demuxer.remux();
  expect(calls).toEqual([]);
  expect(errors).toMatchObject([
    {
      details: ErrorDetails.NO_TRACKS_AVAILABLE,
      reason: "no tracks available. config V: false A: false",
    },
  ]);
});

test.each<[string, Partial<TransmuxData>, number[]]>([
  ["all pictures", {}, [0, 40, 80, 120]],
  ["key pictures only", { pushVSampleMode: "keyframesOnly" }, [0, 80]],
  ["no pictures", { pushVSampleMode: "disableAll" }, []],
  ["without one group's pictures", { dropVideo: [{ keyframePTS: 0.08 }] }, [0, 40, 80]],
  ["other fragments' groups", { dropVideo: [{ keyframePTS: 0, fragSn: 7 }] }, [0, 40, 80, 120]],
])("%s", (_, data, kept) => {
  const { demuxer } = create({ data });
  demuxer.add([picture(0), picture(40), picture(80, true), picture(120)]);
  expect(demuxer.tracks.video.samples.map(({ dts }) => dts)).toEqual(kept);
  expect(demuxer.tracks.video.droppedFrames).toBe(data.dropVideo && kept.length === 3 ? 1 : 0);
});

test("video that is decoded in software gets silence", () => {
  const { demuxer, sounds } = create({ data: { hasAudio: false } });
  demuxer.tracks.video.outputRaw = true;
  demuxer.add(each(25, 40, picture)).remux();
  const [{ samples, inputTimescale }] = sounds;
  expect((samples.at(-1)?.dts ?? 0) / inputTimescale).toBeCloseTo(0.96, 1);
});
