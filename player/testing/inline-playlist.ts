/** A playlist without a file. Its addresses have to be absolute. */
export const inlined = (...lines: string[]) =>
  `data:application/vnd.apple.mpegurl,${encodeURIComponent(["#EXTM3U", ...lines].join("\r\n"))}`;
