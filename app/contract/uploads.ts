/** A small file may unpack to a picture that fills the memory. */
export const MOST_PIXELS = 120_000_000;

/** What a file is uploaded for. */
export type UploadScene =
  "project_source" | "script_video" | "long2short" | "ai_tools" | "user_material";

export interface UploadKeysRequest {
  scene: UploadScene;
  session_id?: string;
  files: { filename: string }[];
}

/** Where one file goes in object storage. */
export interface UploadKey {
  bucket: string;
  key: string;
  filename: string;
}

export interface UploadKeysAnswer {
  /** In the order of the files asked for; a file may be left without a key. */
  keys: UploadKey[];
  /** One id for the whole request: the project or material that the files belong to. */
  business_id: string;
}

export interface UploadedProjectFile {
  project_id: string;
  file_name: string;
}

export interface UploadedMaterial {
  /** The `business_id` of the upload. */
  material_id: string;
  /** The object-storage key. */
  material_key: string;
}

/** The answer to a pasted link; a `duration` above 0 means that the link was read. */
export interface LinkVideo {
  file_id: string;
  file_bs_key: string;
  title: string;
  /** In milliseconds. */
  duration: number;
  cover_url?: string;
  /** In bytes. */
  size?: number;
}

/**
 * Object storage speaks the S3 protocol below this path of the service (PUT /storage/bucket/key),
 * takes the account's bearer token in place of a signature, and only for keys handed out to it.
 */
export const STORAGE_PATH = "storage";
