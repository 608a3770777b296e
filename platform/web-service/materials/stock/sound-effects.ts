/*
 * Builds short sound effects from tones and filtered noise. A few helpers shape the recurring
 * kinds, such as rushes of air, blips, bells and clicks, and the table combines them into recipes,
 * each wrapped by one function that derives its id and words. A recipe is itself a function, so
 * loading the module builds no sound. Times within a recipe are seconds from its own start, and
 * the duration beside it is written by hand: whoever changes the timing has to check that the last
 * part still fits.
 */
import {
  band,
  glide,
  louder,
  mix,
  noise,
  pluck,
  type Sound,
  sequence,
  strike,
  swell,
  tone,
} from "./synth.ts";

interface SoundEffect {
  /**
   * Derived from the name, so two effects can't share a name without sharing an id.
   */
  id: string;
  name: string;
  words: string[];
  /** In seconds. */
  duration: number;
  sound: () => Sound;
}

/**
 * The same seconds set the sweep and the swell, so the band arrives at its last frequency just as
 * the sound dies away. A rising pair such as 400 to 1600 sweeps up, a falling one such as 900 to
 * 140 down.
 */
const air = (from: number, to: number, seconds: number, width = 0.4) =>
  louder(2.5, swell(band(noise(), glide(from, to, seconds), width), seconds));
/**
 * Notes are in hertz. The step is both the distance between them and the half-life of each, so a
 * blip has sunk to half when the next begins, and a faster run gets shorter blips. A repeated
 * note, as in Coin, draws out the end.
 */
const blips = (step: number, ...notes: number[]) =>
  sequence(
    ...notes.map((note, index): [number, Sound] => [
      index * step,
      louder(0.6, strike(tone(note, "square"), step)),
    ]),
  );
/**
 * Unlike blips, a bell rings equally long whatever the step, so a small step lets the notes run
 * together into a chord.
 */
const bells = (step: number, ...notes: number[]) =>
  sequence(...notes.map((note, index): [number, Sound] => [index * step, pluck(note, 0.4, 0.35)]));
/**
 * Falls an octave within the first 0.05 seconds, which gives the knock at the start: 220 begins at
 * 440.
 */
const thud = (frequency: number, halfLife = 0.08) =>
  strike(tone(glide(frequency * 2, frequency, 0.05)), halfLife);
/**
 * Halves every 12 milliseconds, which leaves a click; the frequency mostly decides how bright it
 * is.
 */
const tick = (frequency: number) => strike(band(noise(), frequency, 0.2), 0.012, 0.001);
/**
 * The step runs from start to start, not from end to start, so longer sounds overlap. The last one
 * starts at (count - 1) * step: 50 strokes of the drum roll at 0.045 put it at 2.205 of its 2.4
 * seconds. Calls can be nested, as Crickets does with four chirps inside each of six groups.
 */
const repeated = (step: number, count: number, make: (index: number) => Sound) =>
  sequence(
    ...Array.from({ length: count }, (_, index): [number, Sound] => [index * step, make(index)]),
  );

/**
 * "Slide whistle up" gets the id "slide-whistle-up", and the words of its name come before the
 * others, with their capitals. Words are split at single spaces, so a doubled one would add an
 * empty word.
 */
const effect = (
  name: string,
  words: string,
  duration: number,
  sound: () => Sound,
): SoundEffect => ({
  id: name.toLowerCase().replaceAll(" ", "-"),
  name,
  words: `${name} ${words}`.split(" "),
  duration,
  sound,
});

/**
 * A tone that is given a function takes its frequency from it at each moment: Boing starts at 180
 * hertz, wobbles by 60 either way some six times a second and climbs by 90 a second. Where
 * repeated sounds should seem irregular, a remainder of the index scatters them alike each time:
 * Bubbles begin at 300, 397, 494, 591, 688 and then 385 hertz.
 */
export const soundEffects: SoundEffect[] = [
  effect("Boing", "cartoon comedy spring jump bounce", 1.2, () =>
    louder(
      0.8,
      strike(
        tone((time) => 180 + 60 * Math.sin(40 * time) + 90 * time, "triangle"),
        0.3,
      ),
    ),
  ),
  effect("Pop", "cartoon animation bubble appear", 0.3, () => thud(500, 0.03)),
  effect("Slide whistle up", "cartoon comedy rise", 0.9, () =>
    louder(0.5, swell(tone(glide(500, 1800, 0.8)), 0.9)),
  ),
  effect("Slide whistle down", "cartoon comedy fall drop", 0.9, () =>
    louder(0.5, swell(tone(glide(1800, 400, 0.8)), 0.9)),
  ),
  effect("Bonk", "cartoon hit head knock", 0.5, () => mix(thud(220), louder(0.5, tick(900)))),
  effect("Squeak", "cartoon mouse toy rubber", 0.5, () =>
    louder(
      0.5,
      swell(
        tone((time) => 1500 + 500 * Math.sin(18 * time), "triangle"),
        0.45,
      ),
    ),
  ),
  effect("Soft swoosh", "swoosh transition wind air", 0.7, () => air(400, 1600, 0.7)),
  effect("Fast swoosh", "swoosh transition quick throw", 0.35, () => air(900, 4500, 0.35)),
  effect("Heavy swoosh", "swoosh transition deep whoosh", 1.1, () => air(900, 140, 1.1, 0.6)),
  effect("Sword swing", "swoosh fight blade cut", 0.6, () =>
    mix(air(2500, 6000, 0.4), louder(0.3, sequence([0.15, strike(tone(3200), 0.1)]))),
  ),
  effect("Page turn", "swoosh paper book transition", 0.5, () => air(5000, 2500, 0.45, 1)),
  effect("Wind gust", "swoosh weather storm nature air", 3, () => air(250, 700, 3, 0.25)),
  effect("Coin", "video_games collect money win point", 0.6, () =>
    blips(0.08, 988, 1319, 1319, 1319),
  ),
  effect("Game jump", "video_games jump hop", 0.35, () =>
    louder(0.5, strike(tone(glide(220, 880, 0.25), "square"), 0.15)),
  ),
  effect("Laser", "video_games shot space gun", 0.4, () =>
    louder(0.5, strike(tone(glide(2400, 160, 0.3), "saw"), 0.12)),
  ),
  effect("Power up", "video_games level win magic", 0.9, () =>
    blips(0.09, 392, 494, 587, 784, 988, 1175, 1568),
  ),
  effect("Game over", "video_games lose fail end", 1.4, () => blips(0.28, 523, 392, 330, 262)),
  effect("Pixel explosion", "video_games bomb boom hit", 0.9, () =>
    louder(2, strike(band(noise(), glide(1800, 90, 0.7), 0.8), 0.2)),
  ),
  effect("Rimshot", "comedy drum joke punchline", 1.1, () =>
    sequence(
      [0, louder(0.8, thud(160))],
      [0.16, louder(0.8, thud(130))],
      [0.36, louder(1.5, strike(band(noise(), 7000, 1), 0.18))],
    ),
  ),
  effect("Sad trombone", "comedy fail lose disappointed", 2.6, () =>
    sequence(
      ...[311, 294, 277, 262].map((note, index): [number, Sound] => {
        // The first three notes end 0.02 seconds before the next begins. The last is held from
        // 1.26 to 2.46, within the 2.6 of the effect.
        const length = index === 3 ? 1.2 : 0.4;
        // Only the held note wavers, by 2% between five and six times a second: 262 goes between
        // about 257 and 267. For the others the factor is 0 and the frequency stays put.
        const wobble = (time: number) =>
          note * (1 + (index === 3 ? 0.02 : 0) * Math.sin(35 * time));
        return [index * 0.42, louder(0.7, band(swell(tone(wobble, "saw"), length), 700, 1))];
      }),
    ),
  ),
  effect("Drum roll", "comedy suspense waiting announcement", 2.4, () =>
    repeated(0.045, 50, (index) =>
      louder(0.3 + index / 80, strike(band(noise(), 1400 + (index % 2) * 300, 0.9), 0.03)),
    ),
  ),
  effect("Clown horn", "comedy honk funny car", 0.8, () =>
    sequence(
      [0, louder(0.6, band(swell(tone(370, "saw"), 0.25), 900, 1))],
      [0.3, louder(0.6, band(swell(tone(330, "saw"), 0.35), 900, 1))],
    ),
  ),
  effect("Crickets", "comedy silence night awkward nature", 3, () =>
    repeated(0.5, 6, () => repeated(0.05, 4, () => louder(0.3, swell(tone(4400), 0.04)))),
  ),
  effect("Footsteps", "animation walk steps person", 2.4, () =>
    repeated(0.55, 4, (index) => mix(thud(90 + (index % 2) * 15, 0.05), louder(0.4, tick(1600)))),
  ),
  effect("Bubbles", "animation water underwater", 1.6, () =>
    repeated(0.13, 11, (index) =>
      louder(0.5, strike(tone(glide(300 + ((index * 97) % 400), 900, 0.08)), 0.04)),
    ),
  ),
  effect("Typewriter", "animation keyboard writing office text", 2, () =>
    repeated(0.14, 13, (index) => louder(1.5, tick(1800 + ((index * 331) % 900)))),
  ),
  effect("Twinkle", "animation magic star shine", 1.4, () => bells(0.08, 2093, 2637, 3136, 4186)),
  effect("Fairy chimes", "magic wand sparkle dream", 2, () =>
    bells(0.06, 4186, 3520, 3136, 2637, 2349, 2093, 1760, 1568, 1319),
  ),
  effect("Magic spell", "magic wizard cast fantasy", 1.8, () =>
    mix(air(300, 3500, 1.4), sequence([0.7, bells(0.05, 1047, 1319, 1568, 2093, 2637)])),
  ),
  effect("Transformation", "magic change reveal transition", 1.6, () =>
    louder(
      0.5,
      swell(
        tone((time) => 300 + 900 * time + 120 * Math.sin(50 * time), "triangle"),
        1.5,
      ),
    ),
  ),
  effect("Harp", "magic dream memory transition", 2, () =>
    bells(0.07, 262, 330, 392, 494, 523, 659, 784, 988, 1047),
  ),
  effect("Notification", "bell ding message phone alert", 0.9, () => bells(0.12, 1319, 1760)),
  effect("Success", "correct answer win ding", 1, () => bells(0.1, 784, 988, 1175)),
  effect("Wrong answer", "error buzzer fail", 0.7, () =>
    louder(0.4, band(swell(tone(130, "square"), 0.7), 500, 1)),
  ),
  effect("Camera shutter", "photo click picture", 0.35, () =>
    sequence([0, louder(2, tick(2600))], [0.09, louder(2, tick(1700))]),
  ),
  effect("Clock ticking", "time watch countdown waiting", 4, () =>
    repeated(0.5, 8, (index) => louder(1.5, tick(index % 2 ? 2300 : 2900))),
  ),
  effect("Heartbeat", "heart love fear suspense", 3.2, () =>
    repeated(0.8, 4, () => sequence([0, thud(55, 0.09)], [0.22, louder(0.7, thud(50, 0.09))])),
  ),
  effect("Door knock", "door visitor wood", 0.9, () =>
    repeated(0.2, 3, () => mix(thud(170, 0.03), louder(0.6, tick(700)))),
  ),
  effect("Thunder", "weather storm rain nature", 4, () =>
    louder(4, strike(band(noise(), glide(400, 60, 2.5), 0.9), 1)),
  ),
  effect("Rain", "weather water nature calm", 5, () =>
    louder(0.7, swell(band(noise(), 5200, 1.4), 5)),
  ),
];
