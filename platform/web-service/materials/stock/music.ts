/*
 * Composes background music by rule: a table of styles gives one piece for each name, and the
 * notes are worked out bar by bar instead of being stored. The list is built when the module
 * loads, but a piece's generator runs only once its notes are read, and a note carries a function
 * that builds its sound, so listing the pieces synthesises nothing. The position of a name within
 * its style sets the key, the row of chords and where the melody patterns begin, which is how
 * pieces of one style differ. Notes follow from indexes, not chance, so a piece has the same score
 * each time.
 */
import {
  band,
  glide,
  louder,
  mix,
  noise,
  pluck,
  type Sound,
  strike,
  swell,
  tone,
} from "./synth.ts";
import type { Note } from "./write-sound.ts";

interface MusicPiece {
  id: string;
  name: string;
  /**
   * The words of the style, then those of the piece's own name with their capitals: "Night Drive"
   * adds "Night" and "Drive".
   */
  words: string[];
  /** In seconds. */
  duration: number;
  /** Hue of its cover, in degrees. */
  hue: number;
  notes: () => Generator<Note>;
}

interface Style {
  /**
   * Split at each space, so an underscore holds two words together, as in "hip_hop".
   */
  words: string;
  /** Beats a minute. */
  tempo: number;
  lead: keyof typeof instruments;
  chords: keyof typeof instruments;
  rhythm: keyof typeof rhythms;
  isMinor?: boolean;
  /**
   * The position counts: it picks the row of progressions and raises the key by two semitones a
   * place. A fourth name would find no row and stay on root 0 in each bar. Names must differ
   * across styles too, as the ids come from them.
   */
  names: string[];
}

/**
 * Given a frequency in hertz and the written length in seconds. Those that leave out the length
 * ring equally long for short and long notes.
 */
const instruments = {
  guitar: (frequency: number) => pluck(frequency, 0.35, 0.6),
  ukulele: (frequency: number) => pluck(frequency * 2, 0.16, 0.45),
  piano: (frequency: number) => pluck(frequency, 0.5, 0.35),
  bells: (frequency: number) => pluck(frequency * 4, 0.3, 0.2),
  strings: (frequency: number, length: number) =>
    louder(0.5, swell(band(tone(frequency, "saw"), 4 * frequency, 1), length)),
  // The band closes from five times the frequency down to the frequency itself over the note, so
  // it starts bright and ends dull.
  synth: (frequency: number, length: number) =>
    louder(
      0.4,
      band(strike(tone(frequency, "saw"), length), glide(5 * frequency, frequency, length), 0.8),
    ),
  rock: (frequency: number, length: number) => {
    // An octave below the note, and 1.502 times that, a hair above a pure fifth. The tanh then
    // flattens the peaks, as 0.5 becomes 0.96, which gives the distortion.
    const string = mix(tone(frequency / 2, "saw"), tone(frequency * 0.751, "saw"));
    return louder(
      0.3,
      band(
        strike((time) => Math.tanh(4 * string(time)), length),
        1200,
        1.4,
      ),
    );
  },
  bass: (frequency: number) => strike(tone(frequency, "triangle"), 0.6),
  game: (frequency: number) => louder(0.3, strike(tone(frequency * 2, "square"), 0.1)),
};

/**
 * Partial, so that a name without a drum gives undefined and must be checked: that is how the "-"
 * in a rhythm becomes a rest.
 */
const drums: Partial<Record<string, () => Sound>> = {
  kick: () => louder(0.9, strike(tone(glide(150, 48, 0.06)), 0.09)),
  snare: () => louder(0.9, strike(band(noise(), 1900, 1), 0.06)),
  hat: () => louder(0.35, strike(band(noise(), 8000, 1), 0.02)),
  boom: () => louder(1.1, strike(tone(glide(90, 42, 0.2)), 0.4)),
};
/** What is struck in each eighth of a bar. */
const rhythms = {
  none: "",
  pop: "kick+hat hat snare+hat hat kick+hat kick+hat snare+hat hat",
  dance: "kick hat kick+snare hat kick hat kick+snare hat",
  slow: "kick+hat - hat kick snare+hat - hat hat",
  light: "hat - hat - hat - hat -",
  epic: "boom - - boom - - boom boom",
};

const styles: Style[] = [
  {
    words: "pop happy vlog party summer",
    tempo: 112,
    lead: "synth",
    chords: "piano",
    rhythm: "pop",
    names: ["Bright Morning", "City Lights", "Weekend Mood"],
  },
  {
    words: "rock gaming sport energetic",
    tempo: 128,
    lead: "rock",
    chords: "rock",
    rhythm: "pop",
    isMinor: true,
    names: ["Full Throttle", "Garage Door", "Red Line"],
  },
  {
    words: "electronic synth gaming party",
    tempo: 124,
    lead: "synth",
    chords: "synth",
    rhythm: "dance",
    names: ["Night Drive", "Neon Grid", "Signal"],
  },
  {
    words: "cinematic inspirational emotional travel",
    tempo: 76,
    lead: "piano",
    chords: "strings",
    rhythm: "none",
    names: ["Wide Horizon", "First Light", "The Long Road"],
  },
  {
    words: "epic cinematic",
    tempo: 88,
    lead: "strings",
    chords: "strings",
    rhythm: "epic",
    isMinor: true,
    names: ["Rising Giants", "Last Stand", "Storm Gate"],
  },
  {
    words: "hip_hop relaxed vlog chill",
    tempo: 84,
    lead: "bells",
    chords: "piano",
    rhythm: "slow",
    isMinor: true,
    names: ["Corner Shop", "Late Bus", "Slow Sunday"],
  },
  {
    words: "acoustic_guitar relaxed positive calm travel",
    tempo: 96,
    lead: "guitar",
    chords: "guitar",
    rhythm: "none",
    names: ["Open Window", "Porch Song", "River Walk"],
  },
  {
    words: "ukulele happy positive vlog summer holiday",
    tempo: 118,
    lead: "ukulele",
    chords: "ukulele",
    rhythm: "light",
    names: ["Lemonade", "Beach Day", "Little Steps"],
  },
  {
    words: "piano relaxed calm sad love wedding",
    tempo: 70,
    lead: "piano",
    chords: "piano",
    rhythm: "none",
    names: ["Quiet Room", "Soft Rain", "Letters"],
  },
  {
    words: "glockenspiel happy commercials children birthday",
    tempo: 120,
    lead: "bells",
    chords: "ukulele",
    rhythm: "light",
    names: ["Toy Shop", "Paper Boats", "Snow Globe"],
  },
  {
    words: "synth relaxed tutorials",
    tempo: 100,
    lead: "bells",
    chords: "synth",
    rhythm: "light",
    names: ["Clear Steps", "Blue Screen", "How It Works"],
  },
  {
    words: "business inspirational positive commercials",
    tempo: 110,
    lead: "piano",
    chords: "guitar",
    rhythm: "pop",
    names: ["New Office", "Good Numbers", "Moving Forward"],
  },
  {
    words: "gaming electronic happy",
    tempo: 140,
    lead: "game",
    chords: "game",
    rhythm: "dance",
    names: ["Bonus Level", "Pixel Run", "High Score"],
  },
  {
    words: "tutorials acoustic_guitar business",
    tempo: 92,
    lead: "bells",
    chords: "guitar",
    rhythm: "light",
    names: ["Easy Start", "Side Note", "Workbench"],
  },
];

/** Steps of the scale that the chords of four bars begin with, one row for each piece of a style. */
const progressions = [
  [0, 4, 5, 3],
  [0, 5, 3, 4],
  [3, 0, 4, 5],
];
/**
 * Of four beats each, so a bar takes 240 / tempo seconds and a piece at 112 beats a minute 34.3,
 * rounded up to 35. A multiple of four lets the last round of chords finish.
 */
const BARS = 16;
/**
 * In hertz, for step 0 in the first piece of a style. The bass goes down to an octave below, 65.4.
 */
const LOWEST = 130.8;

/**
 * Fourteen styles lie about 26 degrees of hue apart, and three names spread over 16 of them, so
 * the covers of neighbouring styles don't share a hue.
 */
export const music: MusicPiece[] = styles.flatMap((style, styleIndex) =>
  style.names.map((name, index) => ({
    id: name.toLowerCase().replaceAll(" ", "-"),
    name,
    words: `${style.words} ${name}`.split(" "),
    duration: Math.ceil((BARS * 240) / style.tempo),
    hue: (styleIndex * 360) / styles.length + index * 8,
    // A function, as a generator can be read just once. Its body also needs the melodies, which
    // are declared further down and aren't there yet while this list is built.
    notes: () => play(style, index),
  })),
);

/** Sixteen bars: chords, a bass and a melody that comes in after the first four. */
function* play(style: Style, variation: number): Generator<Note> {
  const { tempo, lead, chords, rhythm, isMinor } = style;
  // Half a beat in seconds: 0.25 at a tempo of 120.
  const eighth = 30 / tempo;
  const scale = isMinor ? [0, 2, 3, 5, 7, 8, 10] : [0, 2, 4, 5, 7, 9, 11];
  // Takes negative steps too, since rounding down keeps the index between 0 and 6. Step -3 lies in
  // octave -1 at index 4, which in major is 7 - 12 = -5 semitones.
  const frequencyOf = (step: number) => {
    const octave = Math.floor(step / 7);
    return LOWEST * 2 ** ((variation * 2 + octave * 12 + (scale[step - octave * 7] ?? 0)) / 12);
  };
  // Within a piece the name holds all that the sound depends on, so equal names stand for equal
  // sounds. The note lasts half as long again as written and rings into what follows.
  const note = (
    instrument: keyof typeof instruments,
    step: number,
    at: number,
    eighths: number,
  ) => {
    const length = eighths * eighth;
    return {
      name: `${instrument} ${step} ${eighths}`,
      start: at * eighth,
      length: 1.5 * length,
      loudness: 0.4,
      sound: () => instruments[instrument](frequencyOf(step), length),
    };
  };
  let step = 7;
  for (let bar = 0; bar < BARS; bar++) {
    const first = bar * 8;
    const root = progressions[variation]?.[bar % 4] ?? 0;
    // Strings hold one chord for the whole bar; the others are struck three times, each written as
    // 8/3 eighths. Steps 0, 2 and 4 above the root make the triad.
    const times = chords === "strings" ? [0] : [0, 3, 6];
    for (const at of times) {
      for (const third of [0, 2, 4]) yield note(chords, root + third, first + at, 8 / times.length);
    }
    yield { ...note("bass", root - 7, first, 8), loudness: 0.7 };
    // The place in the list is the eighth of the bar, so a rest needs its "-" or the later drums
    // move forward. Drums wait for the third bar.
    for (const [at, struck] of rhythms[rhythm].split(" ").entries()) {
      for (const name of bar >= 2 ? struck.split("+") : []) {
        const start = (first + at) * eighth;
        const sound = drums[name];
        if (sound) yield { name, start, length: 0.8, loudness: 0.6, sound };
      }
    }
    // Moves by -2 to 2 steps. In bar 4 of a first piece the root is 0 and the notes at 0, 2, 3 and
    // 6 get steps 7, 6, 8 and 9.
    for (const at of bar >= 4 ? (melodies[(bar + variation) % melodies.length] ?? []) : []) {
      // Wanders in small steps and comes back to the chord with each bar.
      step = at === 0 ? 7 + root : step + (((bar * 5 + at * 3 + variation) % 5) - 2);
      yield { ...note(lead, step, first + at, 2), loudness: 0.6 };
    }
  }
}

/** The eighths of a bar at which the melody has notes. */
const melodies = [
  [0, 2, 3, 6],
  [0, 3, 4, 5],
  [0, 2, 4, 6, 7],
  [0, 4],
];
