import { DEFAULT_INDEX, useCustomNavigate } from "#app";
import { useTranslation } from "#i18n";
import { Button, Progress } from "#ui";

interface EditorProgressPageProps {
  /** From 0 to 100. */
  progress: number;
  /** Why it takes longer than it should. */
  problem?: string;
}

/** Stands in place of the editor until that can open. Nobody has to wait for a problem to end. */
export function EditorProgressPage({ progress, problem }: EditorProgressPageProps) {
  const { t } = useTranslation();
  const navigate = useCustomNavigate();
  return (
    <div className="flex size-full flex-col items-center justify-center gap-4 px-8">
      <Progress value={progress} className="max-w-[56rem]" />
      <p role="status" className="min-h-5 text-foreground-secondary text-sm">
        {problem}
      </p>
      {problem && <Button onClick={() => navigate(DEFAULT_INDEX)}>{t("Back to home")}</Button>}
    </div>
  );
}
