/** For functions whose names and types stand and whose insides are still to come. */
export function toCome(..._values: unknown[]): never {
  throw new Error("This part of the editor is still to come.");
}
