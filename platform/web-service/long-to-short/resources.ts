import type { LongToShortResources } from "#app/contract";

/** What a sentence is likely to say when it is the kind that is looked for. */
interface Cues {
  cues: string;
}

/** A part that a story needs. */
export interface Role extends Cues {
  /** Where in the film it is usually told, from 0 to 1. */
  from: number;
  to: number;
}

type Named<Kind extends "scenes" | "story_line_styles" | "raw_clip_options"> =
  LongToShortResources[Kind][number];

/** In the first one, users may choose to keep prices. */
export const scenes: (Named<"scenes"> & Cues)[] = [
  {
    id: "1",
    name: "Live shopping",
    cues: "product quality material size colour color gift offer order buy brand soft comfortable",
  },
  {
    id: "2",
    name: "Talk and interview",
    cues: "think believe feel question answer reason opinion experience people learned",
  },
  {
    id: "3",
    name: "Lesson and tutorial",
    cues: "first second third next step example remember means important learn lesson",
  },
  {
    id: "4",
    name: "Travel and daily life",
    cues: "today morning evening place food walk trip friend beautiful amazing home city",
  },
];

const OPENING = "welcome today hello introduce topic question imagine ever";
const ENDING = "finally end summary conclusion remember result thank try";

export const storyLineStyles: (Named<"story_line_styles"> & { roles: Role[] })[] = [
  {
    id: "1",
    name: "Highlight first",
    struct: "Highlight – Background – Details – Ending",
    roles: [
      { from: 0.2, to: 1, cues: "best amazing important never always secret surprise incredible" },
      { from: 0, to: 0.3, cues: OPENING },
      { from: 0.2, to: 0.8, cues: "because example detail inside works" },
      { from: 0.7, to: 1, cues: ENDING },
    ],
  },
  {
    id: "2",
    name: "Problem and solution",
    struct: "Problem – Solution – Result",
    roles: [
      {
        from: 0,
        to: 0.5,
        cues: "problem difficult hard trouble wrong fail broken slow worry mistake",
      },
      { from: 0.2, to: 0.8, cues: "solution solve answer idea fix help instead change works" },
      { from: 0.5, to: 1, cues: "result better finally success easy faster works happy" },
    ],
  },
  {
    id: "3",
    name: "Step by step",
    struct: "Introduction – Steps – Summary",
    roles: [
      { from: 0, to: 0.25, cues: OPENING },
      { from: 0.15, to: 0.5, cues: "first start begin step" },
      { from: 0.4, to: 0.85, cues: "second third next after step" },
      { from: 0.7, to: 1, cues: ENDING },
    ],
  },
  {
    id: "4",
    name: "In order of events",
    struct: "Beginning – Middle – End",
    roles: [
      { from: 0, to: 0.34, cues: "" },
      { from: 0.33, to: 0.67, cues: "" },
      { from: 0.66, to: 1, cues: "" },
    ],
  },
];

export const rawClipOptions: (Named<"raw_clip_options"> & Cues)[] = [
  { id: "1", key: "Highlights", cues: "" },
  {
    id: "2",
    key: "Key points",
    cues: "important key main point reason remember must best first second third",
  },
  {
    id: "3",
    key: "Product features",
    cues: "feature product material size colour color quality battery design weight light fabric comes",
  },
  {
    id: "4",
    key: "Funny moments",
    cues: "funny laugh joke crazy silly hilarious haha weird",
  },
  {
    id: "5",
    key: "Stories",
    cues: "story yesterday years ago remember happened suddenly told friend day",
  },
  {
    id: "6",
    key: "Tips and steps",
    cues: "tip trick step try use need start first next careful easy",
  },
];
