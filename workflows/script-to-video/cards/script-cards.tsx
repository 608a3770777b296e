import { type ReactNode, useState } from "react";
import type { GeneratedScript } from "#app/contract";
import { useTranslation } from "#i18n";
import { Checkbox, cn, Skeleton } from "#ui";
import { ScriptText } from "./script-text.tsx";

interface ScriptCardsProps {
  /** Nothing while they are written. */
  scripts?: readonly GeneratedScript[];
  /** In UTF-16 code units. */
  maxScriptLength?: number;
  onScriptChange: (text: string, index: number) => void;
  /** Gets the indexes of the selected cards, in the order in which they were selected. */
  onSelectedIndexChange: (indexes: number[]) => void;
}

/** The written scripts side by side, to choose from and to edit. All are selected at first. */
export function ScriptCards({ scripts = [], ...rest }: ScriptCardsProps) {
  return (
    <div className="grid grid-cols-4 gap-4">
      {scripts.length > 0 ? <Cards scripts={scripts} {...rest} /> : <Placeholders />}
    </div>
  );
}

function Cards({
  scripts,
  maxScriptLength = 2000,
  onScriptChange,
  onSelectedIndexChange,
}: ScriptCardsProps & { scripts: readonly GeneratedScript[] }) {
  const { t } = useTranslation();
  const [selected, setSelected] = useState(() => [...scripts.keys()]);
  const toggle = (index: number) => {
    const others = selected.filter((one) => one !== index);
    const next = others.length < selected.length ? others : [...selected, index];
    setSelected(next);
    onSelectedIndexChange(next);
  };
  return scripts.map(({ title, script }, index) => {
    const isSelected = selected.includes(index);
    const label = `${t("Script")} ${index + 1}`;
    return (
      <Card
        // biome-ignore lint/suspicious/noArrayIndexKey: a script is known by its place
        key={index}
        className={cn(
          "focus-within:border-brand hover:border-brand hover:from-brand-subtle",
          isSelected && "border-brand from-brand-subtle",
        )}
        header={
          <>
            <span className="flex size-5 shrink-0 items-center justify-center rounded-sm bg-neutral-4 text-xs">
              {index + 1}
            </span>
            <h2 className="min-w-0 flex-1 whitespace-pre-wrap font-medium wrap-anywhere">
              {title}
            </h2>
            <Checkbox
              checked={isSelected}
              onCheckedChange={() => toggle(index)}
              aria-label={label}
            />
          </>
        }
      >
        <ScriptText
          script={script}
          label={label}
          maxLength={maxScriptLength}
          onChange={(text) => onScriptChange(text, index)}
        />
      </Card>
    );
  });
}

function Placeholders() {
  return Array.from({ length: 4 }, (_, index) => (
    <Card
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
      key={index}
      header={
        <>
          <Skeleton className="size-5" />
          <Skeleton className="h-5 flex-1" />
          <Skeleton className="size-4" />
        </>
      }
    >
      <Skeleton className="my-3 h-[calc(100vh-424px)]" />
    </Card>
  ));
}

interface CardProps {
  header: ReactNode;
  className?: string;
  children: ReactNode;
}

function Card({ header, className, children }: CardProps) {
  return (
    <section
      className={cn(
        "min-w-0 rounded-lg border bg-container bg-linear-to-b from-container to-50% to-container px-4 pt-4 transition-colors",
        className,
      )}
    >
      <header className="flex items-center gap-2 border-b pb-3">{header}</header>
      {children}
    </section>
  );
}
