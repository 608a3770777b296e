import { EditorLayout } from "./editor-layout.tsx";

/** The route "/editor/:projectId". */
export function Editor() {
  return <EditorLayout />;
}
