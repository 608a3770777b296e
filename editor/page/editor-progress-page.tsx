import { Progress } from "#ui";

interface EditorProgressPageProps {
  /** From 0 to 100. */
  progress: number;
  /** Why it takes longer than it should. */
  problem?: string;
}

/** Stands in place of the editor until that can open. */
export function EditorProgressPage({ progress, problem }: EditorProgressPageProps) {
  return (
    <div className="flex size-full flex-col items-center justify-center gap-4 px-8">
      <Progress value={progress} className="max-w-[56rem]" />
      <p role="status" className="min-h-5 text-foreground-secondary text-sm">
        {problem}
      </p>
    </div>
  );
}
