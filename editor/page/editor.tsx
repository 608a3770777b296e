/** The route "/editor/:projectId". */
export function Editor() {
  return null;
}
