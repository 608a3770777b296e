import { describe, expect, test } from "vitest";
import { Logger } from "#logging";
import {
  ascii,
  box,
  fullBox,
  uint16,
  uint32,
  uint64,
  writeBoxes,
  zeros,
} from "../../remux/mp4-boxes.ts";
import { type LoadedBox, readBoxes } from "./boxes.ts";
import { Mp4DescriptorParser } from "./descriptors.ts";
import { readMovieFragment, readSegmentIndex } from "./fragment-boxes.ts";
import { readMovie } from "./movie-boxes.ts";
import { readSampleTable } from "./sample-table-boxes.ts";
import { readUserData } from "./user-data.ts";

const logger = new Logger();

type Content = Parameters<typeof box>[1];

function read(...content: Content[]): LoadedBox {
  const [outer] = readBoxes(writeBoxes(box("test", ...content)));
  return outer;
}

test("boxes may have long sizes, and are cut at the end of the bytes", () => {
  const bytes = writeBoxes(box("free", zeros(2)));
  const long = [uint32(1), ascii("long"), uint64(20), ascii("data")].flatMap((part) => [...part]);
  const boxes = [
    ...readBoxes(Uint8Array.from([...bytes, ...long, ...uint32(99), ...ascii("cutsABC")])),
  ];
  expect(boxes.map(({ name, data }) => [name, data.length])).toEqual([
    ["free", 2],
    ["long", 4],
    ["cuts", 3],
  ]);
});

describe("sample sizes", () => {
  const sizesOf = (...content: Content[]) =>
    readSampleTable(logger, read(...content).data).stsz?.SampleSize;

  test.each([
    [4, [0x12, 0x30], [1, 2, 3]],
    [8, [1, 2, 3], [1, 2, 3]],
    [16, [0, 1, 1, 0, 0, 3], [1, 256, 3]],
    [5, [1, 2, 3], []],
  ])("of %i bits", (fieldSize, bytes, sizes) => {
    const compact = fullBox("stz2", 0, 0, uint32(fieldSize, 3), Uint8Array.from(bytes));
    expect(sizesOf(compact)).toEqual(Uint32Array.from(sizes));
  });

  test("are there for as many samples as counted", () => {
    expect(sizesOf(fullBox("stsz", 0, 0, uint32(0, 2, 7, 8)))).toEqual(Uint32Array.of(7, 8));
    expect(() => sizesOf(fullBox("stsz", 0, 0, uint32(0, 2 ** 31, 7, 8)))).toThrow(RangeError);
  });
});

test("groups and parts of samples", () => {
  const table = readSampleTable(
    logger,
    read(
      fullBox("sgpd", 1, 0, ascii("roll"), uint32(2, 1), uint16(-1)),
      fullBox("sbgp", 0, 0, ascii("roll"), uint32(1, 5, 1)),
      fullBox("sdtp", 0, 0, Uint8Array.of(0x24, 0x12)),
      fullBox("subs", 0, 0, uint32(1, 3), uint16(1, 50), Uint8Array.of(7, 1), uint32(9)),
    ).data,
  );
  expect(table).toMatchObject({
    sgpd: { type: "roll", entries: [{ descriptionLength: 2, data: Uint8Array.of(255, 255) }] },
    sbgp: { sampleCount: Int32Array.of(5), groupDescriptionIndex: Int32Array.of(1) },
    sdtp: { sampleDependsOn: Uint8Array.of(2, 1), sampleIsDependedOn: Uint8Array.of(1, 0) },
    subs: {
      entries: [
        {
          sampleDelta: 3,
          subSamples: [{ priority: 7, discardable: 1, codecSpecificParameters: 9 }],
        },
      ],
    },
  });
});

test("both tracks' fragment defaults are found", () => {
  const trex = (id: number) => fullBox("trex", 0, 0, uint32(id, 1, 10 * id, 0, 0));
  const { mvex } = readMovie(read(box("mvex", trex(1), trex(2))));
  expect(mvex[0].trex.get(1)?.defaultSampleDuration).toBe(10);
  expect(mvex[0].trex.get(2)?.defaultSampleDuration).toBe(20);
});

test("a run lists only what it says it does", () => {
  const runs = [fullBox("trun", 0, 0, uint32(5)), fullBox("trun", 1, 0x801, uint32(2, 100, 7, -7))];
  const { traf } = readMovieFragment(read(box("traf", ...runs)));
  expect(traf[0].trun).toMatchObject([
    { sampleCount: 5, dataOffset: 0, sampleSize: [], sampleCompositionTimeOffset: [] },
    { sampleCount: 2, dataOffset: 100, sampleSize: [], sampleCompositionTimeOffset: [7, -7] },
  ]);
});

test("a segment index counts in seconds", () => {
  const reference = uint32(500, 3000, 0x90000000);
  const head = uint32(1, 1000, 0, 12);
  const index = readSegmentIndex(read(uint32(0), head, uint16(0, 1), reference));
  expect(index).toMatchObject({
    firstOffset: 12,
    references: [{ size: 500, duration: 3, starts_with_SAP: 1, SAP_type: 1 }],
  });
});

test("user data is read with and without flags, up to an item without size", () => {
  const item = (name: string, text: string) => box(name, box("data", uint32(1, 0), ascii(text)));
  const list = box(
    "ilst",
    item("titl", "A film"),
    item("auth", "Somebody"),
    zeros(8),
    item("lost", ""),
  );
  const handler = fullBox("hdlr", 0, 0, zeros(20));
  for (const meta of [fullBox("meta", 0, 0, handler, list), box("meta", handler, list)]) {
    expect(readUserData(read(meta).data)).toEqual({ titl: "A film", auth: "Somebody" });
  }
});

describe("descriptors", () => {
  const parse = (bytes: number[]) =>
    Mp4DescriptorParser.parseOneDescriptor({ data: Uint8Array.from(bytes), pos: 0 });
  const decoder = [4, 13, 0x40, 0x15, ...new Array(11).fill(0)];
  const specific = [5, 0x80, 0x80, 0x80, 2, 0x12, 0x10];

  test.each([
    ["plain", [3, 25, 0, 1, 0, ...decoder, ...specific], Uint8Array.of(0x12, 0x10)],
    [
      "with an address",
      [3, 28, 0, 1, 0x40, 2, 65, 66, ...decoder, ...specific],
      Uint8Array.of(0x12, 0x10),
    ],
    ["without configuration", [3, 18, 0, 1, 0, ...decoder], undefined],
  ])("%s", (_, bytes, config) => {
    const descriptor = parse(bytes);
    expect(Mp4DescriptorParser.getObjectTypeIndication(descriptor)).toBe(0x40);
    expect(Mp4DescriptorParser.getAudioConfig(descriptor)).toEqual(config);
  });

  test("that lie in each other without end", () => {
    const nested = new Array(20_000).fill([3, 3, 0, 1, 0]).flat();
    expect(Mp4DescriptorParser.getAudioConfig(parse(nested))).toBeUndefined();
  });
});
