import { useParams } from "react-router";
import { EditorPage } from "./editor-page.tsx";

/** The route "/editor/:projectId". Each project gets a page of its own. */
export function Editor() {
  const { projectId = "" } = useParams();
  return <EditorPage key={projectId} projectId={projectId} />;
}
