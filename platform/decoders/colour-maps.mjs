// Makes the colour maps by which pictures above 8 bits are drawn without a graphics processor: the colours
// are those of the WebGL sink for a picture that says nothing about its own (BT.2020, HLG). Needs ffmpeg.
import { spawnSync } from "node:child_process";
import { mkdirSync } from "node:fs";
import { fileURLToPath } from "node:url";

const target = fileURLToPath(
  new URL("../web-service/static-content/files/decoders/colour-maps/", import.meta.url),
);

const SIDE = 4096;
const SLICES = 8;
const ROWS = SIDE / SLICES;

/** The matrices of BT.2020 for video and for full range, as the sinks have them. */
const CHROMA = -0.500488759;
const ranges = {
  limit: {
    luma: -0.062561095,
    rows: [
      [1.1678, 0, 1.6836],
      [1.1678, -0.1879, -0.6523],
      [1.1678, 2.1481, 0],
    ],
  },
  full: {
    luma: 0,
    rows: [
      [1, 0, 1.476],
      [1, -0.1647, -0.5719],
      [1, 1.8832, 0],
    ],
  },
};

/** @param {number} x */
const hlgLight = (x) =>
  x < 0.5 ? (x * x) / 3 : (Math.exp((x - 0.55991073) / 0.17883277) + 0.28466892) / 12;
/** @param {number} x */
const toByte = (x) =>
  Math.round(255 * Math.min(1, Math.max(0, x < 0.018 ? 4.5 * x : 1.099 * x ** 0.45 - 0.099)));

/**
 * The colour of three samples of 8 bits as a little-endian RGBA pixel.
 * @param {number} y @param {number} u @param {number} v @param {(typeof ranges)["full"]} range
 */
function colourOf(y, u, v, { luma, rows }) {
  const yuv = [y / 255 + luma, u / 255 + CHROMA, v / 255 + CHROMA];
  /** @param {number[]} row */
  const component = ([a = 0, b = 0, c = 0]) =>
    hlgLight(a * (yuv[0] ?? 0) + b * (yuv[1] ?? 0) + c * (yuv[2] ?? 0));
  const [r = 0, g = 0, b = 0] = rows.map(component);
  const gamma = (0.2627 * r + 0.678 * g + 0.0593 * b) ** 0.2;
  const [red = 0, green = 0, blue = 0] = [r, g, b].map((light) => (light * gamma) ** (1 / 1.3));
  const bt709 = [
    toByte(1.6605 * red - 0.5876 * green - 0.0728 * blue),
    toByte(-0.1246 * red + 1.1329 * green - 0.0083 * blue),
    toByte(-0.0182 * red - 0.1006 * green + 1.1187 * blue),
  ];
  return (0xff000000 | ((bt709[2] ?? 0) << 16) | ((bt709[1] ?? 0) << 8) | (bt709[0] ?? 0)) >>> 0;
}

for (const [name, range] of Object.entries(ranges)) {
  mkdirSync(`${target}${name}`, { recursive: true });
  for (let slice = 0; slice < SLICES; slice++) {
    const pixels = new Uint32Array(ROWS * SIDE);
    for (let index = 0; index < pixels.length; index++) {
      const row = slice * ROWS + Math.floor(index / SIDE);
      const column = index % SIDE;
      // As the converter looks them up: see converter.c.
      const y = Math.floor(row / 256) * 16 + Math.floor(column / 256);
      pixels[index] = colourOf(y, column % 256, row % 256, range);
    }
    const { status, stderr } = spawnSync(
      "ffmpeg",
      [
        "-v",
        "error",
        "-y",
        "-f",
        "rawvideo",
        "-pix_fmt",
        "rgba",
        "-s",
        `${SIDE}x${ROWS}`,
        "-i",
        "-",
        "-c:v",
        "libwebp",
        "-lossless",
        "1",
        `${target}${name}/map_10bit_${slice + 1}.webp`,
      ],
      { input: pixels },
    );
    if (status !== 0) throw new Error(`ffmpeg failed: ${stderr}`);
  }
}
