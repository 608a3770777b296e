/** Above the preview: the project's name, whether it is saved, Undo and Redo, the export. */
export function EditorHeader() {
  return <header className="h-16 shrink-0 border-b" />;
}
