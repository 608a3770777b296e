/** The film that a captions job works on, as its progress view shows it. */
export interface CaptionFileInfo {
  /** Empty until the service has made the project. */
  project_id: string;
  file_name: string;
  file_path: string;
  url: string;
  width: number;
  height: number;
  /** In bytes. */
  size: number;
  /** In seconds. */
  duration: number;
  thumbnail_url?: string;
}
