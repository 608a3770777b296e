import { useTranslation } from "#i18n";
import { cn, DialogTitle } from "#ui";
import type { AiTool } from "./ai-tools.ts";

interface ToolListProps {
  tools: readonly AiTool[];
  /** The id of the current one. */
  tool: string;
  onChoose: (tool: AiTool) => void;
}

/** What the menu of the tools opens. */
export function ToolList({ tools, tool, onChoose }: ToolListProps) {
  const { t } = useTranslation();
  return (
    <>
      <DialogTitle>{t("AI Tools")}</DialogTitle>
      <ul className="flex flex-col gap-3 overflow-y-auto">
        {tools.map((entry) => (
          <li key={entry.id}>
            <ToolCard tool={entry} isCurrent={entry.id === tool} onClick={() => onChoose(entry)} />
          </li>
        ))}
      </ul>
    </>
  );
}

interface ToolCardProps {
  tool: AiTool;
  isCurrent: boolean;
  onClick: () => void;
}

function ToolCard({ tool: { title, imageUrl }, isCurrent, onClick }: ToolCardProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-current={isCurrent ? "page" : undefined}
      className={cn(
        "flex w-full cursor-pointer items-center gap-4 rounded-xl border bg-card p-4 text-left text-sm transition-colors hover:border-brand-hover",
        isCurrent && "border-brand bg-brand-subtle",
      )}
      onClick={onClick}
    >
      <img src={imageUrl} alt="" className="size-14" />
      {t(title)}
    </button>
  );
}
