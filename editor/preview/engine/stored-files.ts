/** Addresses of the media that the render engine keeps in its memory, by the names of its files. */
const addresses = new Map<string, string>();

/** Told whenever a file is stored in the engine. */
export function rememberAddress(filePath: string, address: string): void {
  addresses.set(filePath, address);
}

/** What others can fetch: a clip may name a file that only this page's engine has. */
export function convertRelativePathToExternal(path: string): string {
  return addresses.get(path) ?? path;
}
