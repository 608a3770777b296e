import type { SKRSContext2D } from "@napi-rs/canvas";

/** A drawn landscape at an hour of the day. */
export interface View {
  id: string;
  words: string[];
  /** From the sky to what stands in front. Each fills its canvas. */
  layers: ((context: SKRSContext2D) => void)[];
}

type Rgb = readonly [red: number, green: number, blue: number];

interface Hour {
  words: string;
  sky: readonly [above: Rgb, below: Rgb];
  /** Of the sun or the moon, with its place in the sky, 0 at the top. */
  light: Rgb;
  height: number;
  /** How much of their colours things keep. */
  brightness: number;
}

const hours: Hour[] = [
  {
    words: "morning sunrise dawn",
    sky: [
      [118, 160, 205],
      [255, 206, 170],
    ],
    light: [255, 240, 205],
    height: 0.5,
    brightness: 0.75,
  },
  {
    words: "day sun sunny summer blue",
    sky: [
      [52, 128, 214],
      [190, 226, 250],
    ],
    light: [255, 252, 230],
    height: 0.16,
    brightness: 1,
  },
  {
    words: "evening sunset dusk orange romantic",
    sky: [
      [74, 52, 112],
      [255, 148, 84],
    ],
    light: [255, 214, 130],
    height: 0.46,
    brightness: 0.5,
  },
  {
    words: "night moon stars dark",
    sky: [
      [8, 12, 36],
      [44, 60, 104],
    ],
    light: [236, 240, 255],
    height: 0.2,
    brightness: 0.26,
  },
];

/** Draws a layer in its own colour, which the air takes away with the distance. */
type Painter = (pen: Pen, colour: (rgb: Rgb) => string, hour: Hour) => void;

/** The same landscape looks the same each time, so its chance has to be its own. */
interface Pen {
  context: SKRSContext2D;
  width: number;
  height: number;
  /** From 0 to 1. */
  chance: () => number;
}

const painters = {
  peaks: ridge([96, 106, 128], 0.5, 0.34, 7, 0.55),
  snowyPeaks: ridge([210, 222, 238], 0.5, 0.36, 7, 0.55),
  hills: ridge([84, 140, 76], 0.66, 0.1, 3, 0.3),
  meadow: (pen, colour, hour) => {
    ridge([104, 168, 70], 0.78, 0.05, 2, 0.2)(pen, colour, hour);
    const petals: Rgb[] = [
      [250, 220, 70],
      [240, 90, 110],
      [250, 250, 250],
      [150, 90, 210],
    ];
    for (let index = 0; index < 420; index++) {
      const depth = pen.chance();
      const radius = pen.height * (0.002 + 0.007 * depth);
      const y = pen.height * (0.84 + 0.16 * depth);
      dot(pen, pen.chance() * pen.width, y, radius, colour(petals[index % 4] ?? [255, 255, 255]));
    }
  },
  dunes: ridge([226, 178, 108], 0.68, 0.13, 2, 0.15),
  sand: ridge([238, 214, 160], 0.86, 0.03, 1, 0.1),
  snow: ridge([236, 242, 250], 0.74, 0.06, 2, 0.2),
  forest: (pen, colour, hour) => {
    ridge([40, 84, 56], 0.76, 0.05, 3, 0.3)(pen, colour, hour);
    for (let index = 0; index < 110; index++) {
      const depth = index / 110;
      const height = pen.height * (0.1 + 0.2 * depth) * (0.7 + 0.5 * pen.chance());
      const [x, foot] = [pen.chance() * pen.width, pen.height * (0.8 + 0.22 * depth)];
      fir(pen, x, foot, height, colour([30 + 20 * depth, 78 + 34 * pen.chance(), 48]));
    }
  },
  sea: ({ context, width, height, chance }, colour, { light, brightness }) => {
    const top = height * 0.62;
    const water = context.createLinearGradient(0, top, 0, height);
    water.addColorStop(0, colour([94, 168, 196]));
    water.addColorStop(1, colour([16, 84, 128]));
    context.fillStyle = water;
    context.fillRect(0, top, width, height - top);
    for (let index = 0; index < 500; index++) {
      const depth = chance() ** 1.6;
      const length = width * (0.008 + 0.05 * depth) * chance();
      context.fillStyle = `rgb(${light.join(" ")} / ${0.1 + 0.25 * brightness * chance()})`;
      context.fillRect(chance() * width, top + depth * (height - top), length, 1 + 3 * depth);
    }
  },
  city: ({ context, width, height, chance }, colour, { brightness }) => {
    for (let x = 0; x < width; ) {
      const across = height * (0.06 + 0.08 * chance());
      const top = height * (0.8 - 0.5 * chance() ** 1.5);
      context.fillStyle = colour([86 + 40 * chance(), 96, 116]);
      context.fillRect(x, top, across, height - top);
      const step = height * 0.022;
      for (let row = top + step; row < height; row += step * 1.5) {
        for (let column = x + step / 2; column < x + across - step; column += step) {
          if (chance() < 0.35) continue;
          const lit = brightness < 0.6 && chance() < 0.6;
          context.fillStyle = lit ? "rgb(255 220 140 / 90%)" : "rgb(200 220 240 / 18%)";
          context.fillRect(column, row, step * 0.55, step * 0.8);
        }
      }
      x += across + height * 0.01 * chance();
    }
  },
  palms: ({ context, width, height, chance }, colour) => {
    for (let index = 0; index < 5; index++) {
      const [foot, tall] = [width * (0.06 + 0.9 * chance()), height * (0.3 + 0.25 * chance())];
      const [x, y] = [foot + tall * 0.25, height - tall];
      context.strokeStyle = colour([96, 70, 46]);
      context.lineWidth = height * 0.012;
      context.beginPath();
      context.moveTo(foot, height);
      context.quadraticCurveTo(foot, y + tall / 3, x, y);
      context.stroke();
      context.strokeStyle = colour([38, 110, 60]);
      for (let leaf = 0; leaf < 9; leaf++) {
        const angle = (Math.PI * leaf) / 8;
        const [across, down] = [Math.cos(angle) * tall * 0.4, -Math.sin(angle) * tall * 0.16];
        context.beginPath();
        context.moveTo(x, y);
        context.quadraticCurveTo(x + across * 0.6, y + down * 1.8, x + across, y + tall * 0.12);
        context.stroke();
      }
    }
  },
  lights: (pen) => {
    const glow: Rgb[] = [
      [255, 190, 90],
      [120, 190, 255],
      [255, 110, 150],
      [160, 255, 190],
    ];
    for (let index = 0; index < 70; index++) {
      const radius = pen.height * (0.02 + 0.09 * pen.chance());
      const colour = `rgb(${glow[index % 4]?.join(" ")} / ${12 + 30 * pen.chance()}%)`;
      dot(pen, pen.chance() * pen.width, pen.chance() * pen.height, radius, colour);
    }
  },
} satisfies Record<string, Painter>;

interface Landscape {
  name: string;
  words: string;
  layers: (keyof typeof painters)[];
}

const landscapes: Landscape[] = [
  {
    name: "mountains",
    words: "mountain nature hiking adventure travel 山 montanha",
    layers: ["peaks", "hills"],
  },
  { name: "sea", words: "ocean water waves horizon travel holiday 海 mar", layers: ["sea"] },
  {
    name: "forest",
    words: "trees wood nature green park 森林 floresta",
    layers: ["hills", "forest"],
  },
  {
    name: "city",
    words: "town skyline buildings office business street work 城市 cidade",
    layers: ["city", "city"],
  },
  {
    name: "beach",
    words: "sea sand palm holiday vacation tropical island 海滩 praia",
    layers: ["sea", "sand", "palms"],
  },
  {
    name: "desert",
    words: "sand dunes dry hot adventure 沙漠 deserto",
    layers: ["dunes", "dunes"],
  },
  {
    name: "winter",
    words: "snow ice cold christmas mountain 冬天 雪 inverno neve",
    layers: ["snowyPeaks", "snow"],
  },
  {
    name: "meadow",
    words: "flowers spring field garden nature 花 flores",
    layers: ["hills", "meadow"],
  },
  {
    name: "lake",
    words: "water mountain calm quiet nature fishing 湖 lago",
    layers: ["peaks", "sea", "forest"],
  },
  {
    name: "harbour",
    words: "city water port sea skyline river 港口 porto",
    layers: ["city", "sea"],
  },
  {
    name: "countryside",
    words: "hills farm village road landscape green 乡村 campo",
    layers: ["hills", "hills", "meadow"],
  },
  {
    name: "lights",
    words: "abstract background party celebration music bokeh technology 灯光 luzes",
    layers: ["lights", "lights"],
  },
];

/** Every landscape at every hour. */
export const views: View[] = landscapes.flatMap(({ name, words, layers }, place) =>
  hours.map((hour, index) => ({
    id: `${name}-${hour.words.split(" ")[0]}`,
    words: [name, ...words.split(" "), ...hour.words.split(" ")],
    layers: [
      (context) => paintSky(penFor(context, place * 9 + index), hour),
      ...layers.map((layer, depth) => (context: SKRSContext2D) => {
        const distance = layers.length > 1 ? 0.45 * (1 - depth / (layers.length - 1)) : 0;
        const pen = penFor(context, place * 100 + depth);
        painters[layer](pen, (rgb) => inTheAir(rgb, hour, distance), hour);
      }),
    ],
  })),
);

function paintSky(pen: Pen, hour: Hour): void {
  const { context, width, height, chance } = pen;
  const air = context.createLinearGradient(0, 0, 0, height * 0.75);
  air.addColorStop(0, `rgb(${hour.sky[0].join(" ")})`);
  air.addColorStop(1, `rgb(${hour.sky[1].join(" ")})`);
  context.fillStyle = air;
  context.fillRect(0, 0, width, height);
  if (hour.brightness < 0.3) {
    for (let index = 0; index < 260; index++) {
      const [x, y] = [chance() * width, chance() ** 1.5 * height * 0.7];
      dot(pen, x, y, height * 0.0012 * (1 + chance()), `rgb(255 255 255 / ${30 + 60 * chance()}%)`);
    }
  }
  const [x, y] = [width * (0.25 + 0.5 * chance()), height * hour.height];
  const halo = context.createRadialGradient(x, y, 0, x, y, height * 0.4);
  halo.addColorStop(0, `rgb(${hour.light.join(" ")} / 75%)`);
  halo.addColorStop(1, `rgb(${hour.light.join(" ")} / 0%)`);
  context.fillStyle = halo;
  context.fillRect(0, 0, width, height);
  dot(pen, x, y, height * 0.045, `rgb(${hour.light.join(" ")})`);
}

function ridge(rgb: Rgb, top: number, rise: number, peaks: number, roughness: number): Painter {
  return ({ context, width, height, chance }, colour) => {
    const waves = Array.from({ length: 6 }, (_, index) => ({
      turns: peaks * 0.5 * 1.9 ** index * (0.8 + 0.4 * chance()),
      start: chance() * 2 * Math.PI,
      strength: roughness ** index,
    }));
    const total = waves.reduce((sum, { strength }) => sum + strength, 0);
    context.fillStyle = colour(rgb);
    context.beginPath();
    context.moveTo(0, height);
    for (let x = 0; x <= width + 3; x += 3) {
      // Counted in heights, so that a wider picture shows more of the same ridge.
      const up = waves.reduce(
        (sum, { turns, start, strength }) =>
          sum + strength * Math.sin(start + (turns * Math.PI * x) / height),
        0,
      );
      context.lineTo(x, height * (top - (rise * up) / total));
    }
    context.lineTo(width + 3, height);
    context.fill();
  };
}

function dot({ context }: Pen, x: number, y: number, radius: number, colour: string): void {
  context.fillStyle = colour;
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fill();
}

function fir({ context }: Pen, x: number, foot: number, height: number, colour: string): void {
  context.fillStyle = colour;
  context.beginPath();
  for (const level of [0, 0.25, 0.5]) {
    const [top, half] = [foot - height * (1 - level * 0.9), height * (0.1 + level * 0.22)];
    context.moveTo(x, top);
    context.lineTo(x - half, top + height * 0.42);
    context.lineTo(x + half, top + height * 0.42);
  }
  context.fill();
}

function inTheAir(rgb: Rgb, { sky, brightness }: Hour, distance: number): string {
  const parts = rgb.map((part, index) => {
    const seen = part * brightness;
    return Math.round(seen + ((sky[1][index] ?? 0) - seen) * distance);
  });
  return `rgb(${parts.join(" ")})`;
}

function penFor(context: SKRSContext2D, seed: number): Pen {
  const { width, height } = context.canvas;
  let state = seed * 2654435761 + 1;
  const chance = () => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 3266489917) >>> 0;
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32;
  };
  return { context, width, height, chance };
}
