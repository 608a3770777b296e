interface NamedResult {
  title: string;
  /** The file's extension. */
  format?: string;
}

/** The name under which a result is saved. */
export const fileNameOf = ({ title, format }: NamedResult) => `${title}.${format || "mp4"}`;
