export interface CaptionsTaskRequest {
  project_id: string;
  /** Empty to let the service recognise the language. */
  options?: { language?: string; hot_words?: string[] };
}
