import type { SourceText } from "#i18n";

/** One file of a list that is uploaded; each list adds what it shows of it. */
export interface UploadItem {
  id: string;
  name: string;
  file?: File;
  /** "reject" is for a file that was refused before anything was asked of the service. */
  status: "preparing" | "uploading" | "completed" | "error" | "reject";
  /** Percent stored. */
  progress: number;
  /** Where it is stored. */
  bucket?: string;
  key?: string;
  /** The same for all files that were added together; it travels on with the job. */
  businessId?: string;
  /** Why it was refused or failed. */
  errMsg?: SourceText;
}

export function newUploadId(): string {
  return Math.random().toString(36).slice(2, 11);
}
