// Sounds out of simple waves. Each remembers how far it is, so it's made anew for every use and asked for
// one sample after another.

export const SYNTH_RATE = 44_100;

/** The value at a second after its beginning, about -1 to 1. */
export type Sound = (time: number) => number;

type Changing = number | ((time: number) => number);
const valueAt = (value: Changing, time: number) =>
  typeof value === "number" ? value : value(time);

const shapes = {
  sine: (turn: number) => Math.sin(2 * Math.PI * turn),
  triangle: (turn: number) => 4 * Math.abs(turn - 0.5) - 1,
  square: (turn: number) => (turn < 0.5 ? 0.6 : -0.6),
  saw: (turn: number) => 1 - 2 * turn,
};
type Shape = keyof typeof shapes;

/** @param frequency may change with time */
export function tone(frequency: Changing, shape: Shape = "sine"): Sound {
  let turn = 0;
  return (time) => {
    turn = (turn + valueAt(frequency, time) / SYNTH_RATE) % 1;
    return shapes[shape](turn);
  };
}

export const noise = (): Sound => () => 2 * Math.random() - 1;

/** Lets a band around a frequency through; the narrower, the more it rings. */
export function band(sound: Sound, frequency: Changing, width = 0.5): Sound {
  let [low, middle] = [0, 0];
  return (time) => {
    const step = 2 * Math.sin((Math.PI * Math.min(9000, valueAt(frequency, time))) / SYNTH_RATE);
    low += step * middle;
    middle += step * (sound(time) - low - width * middle);
    return middle * width;
  };
}

/** Rises in some seconds, then halves its strength again and again. */
export function strike(sound: Sound, halfLife: number, rise = 0.004): Sound {
  return (time) => sound(time) * Math.min(1, time / rise) * 2 ** (-time / halfLife);
}

/** Swells and ebbs away within some seconds. */
export function swell(sound: Sound, seconds: number): Sound {
  return (time) => sound(time) * Math.sin(Math.PI * Math.min(1, time / seconds)) ** 2;
}

export const mix =
  (...sounds: Sound[]): Sound =>
  (time) =>
    sounds.reduce((sum, sound) => sum + sound(time), 0);

export const louder =
  (factor: number, sound: Sound): Sound =>
  (time) =>
    factor * sound(time);

/** Several sounds one after another, each at its second. */
export const sequence = (...parts: [start: number, sound: Sound][]): Sound =>
  mix(
    ...parts.map(
      ([start, sound]) =>
        (time: number) =>
          time < start ? 0 : sound(time - start),
    ),
  );

export const glide = (from: number, to: number, seconds: number) => (time: number) =>
  from * (to / from) ** Math.min(1, time / seconds);

/** A struck string or bar: its overtones fade sooner than its ground tone. */
export function pluck(frequency: number, halfLife = 0.25, brightness = 0.5): Sound {
  const overtones = [1, 2, 3, 4].map((number) =>
    louder(brightness ** (number - 1), strike(tone(frequency * number), halfLife / number)),
  );
  return louder(0.5, mix(...overtones));
}
