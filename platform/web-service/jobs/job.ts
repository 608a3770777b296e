import type {
  AiToolsTaskRequest,
  ExportParameters,
  JobStatus,
  LongToShortRequest,
  TaskErrorCode,
  TextToVideoRequest,
} from "#app/contract";
import type { MediaFacts } from "../media/media-facts.ts";

/** Every kind of job, with what it is told. It is kept on disk, so that the job survives a restart. */
export interface JobInputs {
  /** Makes the pictures and the waveform of a project's film. */
  overview: { projectId: string };
  /** Makes a copy of a project's film for pages that can't show it, or not smoothly. */
  lightCopy: { projectId: string };
  /** Recognises the speech of a project's film, which lasts so many seconds. */
  captions: { projectId: string; duration: number; language?: string; hotWords?: string[] };
  /**
   * Renders a project to a film: the draft as it was saved when the export was asked for, in Base64. The
   * project may be deleted before the export ends, so what is needed of it comes along. Old records lack it.
   */
  export: {
    projectId: string;
    draft: string;
    parameters: ExportParameters;
    project?: ExportedProject;
  };
  /** Makes clips of a long film. */
  longToShort: LongToShortRequest;
  /** Makes a film of each script, in this ratio, with materials that are named by their storage keys. */
  scriptFilms: { scripts: FilmScript[]; materials: string[]; ratio: string };
  /** Makes the pictures that a form of the AI tools asks for. */
  aiPictures: AiToolsTaskRequest;
  /** Makes a film of a text for one of the seasonal campaigns. */
  campaignFilm: TextToVideoRequest;
}
export type JobKind = keyof JobInputs;

interface ExportedProject {
  /** Key of the video, and of its light copy, which the draft may name in its place. */
  source: string;
  lightCopy?: string;
  media: Pick<MediaFacts, "width" | "height" | "frameRate">;
}

/** A script that is to be spoken. */
export interface FilmScript {
  title: string;
  text: string;
  language: string;
  description: string;
}

export interface Job<Kind extends JobKind = JobKind> {
  id: string;
  kind: Kind;
  account: string;
  input: JobInputs[Kind];
  /** Milliseconds since 1970. */
  created: number;
}

/**
 * A job that has ended is kept without its input, which may be a whole draft: of that only the storage
 * keys stay, which old records lack.
 */
export type JobRecord = Job | (Omit<Job, "input"> & { sources?: string[]; outcome: JobOutcome });

export type JobOutcome =
  | {
      result: JobResult;
      /** Above 0: content review refused what was made. */
      risk_result?: number;
    }
  | { error_code: TaskErrorCode };

/** What a job made. Files are named by their storage keys: an address ends with the service's port. */
export interface JobResult {
  films?: ResultFilm[];
  pictures?: ResultPicture[];
  /** A subtitle file. */
  subtitles?: string;
}

export interface ResultFilm {
  key: string;
  /** Key of a picture of it. */
  cover: string;
  title: string;
  /** The file's extension. */
  format: string;
  /** In seconds. */
  duration: number;
  width: number;
  height: number;
  /** In bytes. */
  size: number;
  description?: string;
  /** The parts of a long video that it shows, in seconds. */
  segments?: { start: number; end: number }[];
}

/** One picture in three sizes, by their keys. */
export interface ResultPicture {
  small: string;
  medium: string;
  big: string;
}

/** What a running job is busy with, for jobs that tell. */
export type JobStep = Exclude<JobStatus, "PENDING" | "COMPLETED" | "FAILED">;

/** Thrown by a job to end with a code that the page has a text for. */
export class JobFailure extends Error {
  constructor(
    readonly code: TaskErrorCode,
    message: string,
  ) {
    super(message);
    this.name = "JobFailure";
  }
}
