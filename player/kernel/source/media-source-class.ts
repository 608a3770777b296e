/** The browser's media-source classes, whatever it calls them. */

type MediaSourceClass = typeof MediaSource;
type SourceBufferClass = typeof SourceBuffer;

export function findMediaSource(): MediaSourceClass | undefined {
  return findClass(isMediaSourceClass, ["MediaSource", "ManagedMediaSource", "WebKitMediaSource"]);
}

export function findSourceBuffer(): SourceBufferClass | undefined {
  return findClass(isSourceBufferClass, [
    "ManagedSourceBuffer",
    "SourceBuffer",
    "WebKitSourceBuffer",
  ]);
}

function findClass<Class>(
  isClass: (value: unknown) => value is Class,
  names: string[],
): Class | undefined {
  // Outside a page nothing could play.
  if (typeof document === "undefined") return undefined;
  return names.map((name): unknown => Reflect.get(globalThis, name)).find(isClass);
}

const isMediaSourceClass = (value: unknown): value is MediaSourceClass =>
  typeof value === "function";
const isSourceBufferClass = (value: unknown): value is SourceBufferClass =>
  typeof value === "function";
