import { type ComponentProps, useState } from "react";
import { useTranslation } from "#i18n";
import { Button, QIconComponent, Skeleton } from "#ui";

interface TargetAudienceInputProps
  extends Pick<ComponentProps<"textarea">, "id" | "aria-invalid" | "aria-describedby"> {
  /** Audiences to choose from. */
  tags: readonly string[];
  height?: number;
  value: string;
  placeholder: string;
  onChange: (text: string) => void;
  /** Fetches other tags. */
  onRefreshTags: () => Promise<void>;
}

/** A text that recommended audiences can be added to. */
export function TargetAudienceInput({
  tags,
  height = 160,
  value,
  placeholder,
  onChange,
  onRefreshTags,
  ...field
}: TargetAudienceInputProps) {
  const { t } = useTranslation();
  /** Chosen from these tags; others come with a clean slate. */
  const [chosen, setChosen] = useState({ tags, used: new Set<string>() });
  const used = chosen.tags === tags ? chosen.used : new Set<string>();
  const [isLoading, setLoading] = useState(false);

  const choose = (tag: string) => {
    setChosen({ tags, used: new Set(used).add(tag) });
    onChange(value.trim() ? `${value},${tag}` : tag);
  };
  const recommend = async () => {
    setLoading(true);
    await onRefreshTags().finally(() => setLoading(false));
  };

  return (
    <div
      style={{ height }}
      className="flex flex-col rounded-md border border-input bg-background transition-colors focus-within:border-brand-active focus-within:ring-1 focus-within:ring-brand-active hover:not-focus-within:border-brand-hover"
    >
      <textarea
        {...field}
        value={value}
        placeholder={placeholder}
        className="min-h-0 flex-1 resize-none bg-transparent px-3 py-2 text-sm outline-none placeholder:text-muted-foreground"
        onChange={({ target }) => onChange(target.value)}
      />
      <div className="relative flex items-end gap-2 p-2 before:pointer-events-none before:absolute before:inset-x-0 before:-top-4 before:h-4 before:bg-linear-to-t before:from-background">
        {isLoading ? (
          <div className="flex flex-1 flex-col gap-2 py-1">
            <Skeleton className="h-3" />
            <Skeleton className="h-3 w-4/5" />
          </div>
        ) : (
          <div className="flex max-h-16 min-w-0 flex-1 flex-wrap gap-2 overflow-y-auto">
            {tags
              .filter((tag) => !used.has(tag))
              .map((tag) => (
                <Button key={tag} type="button" size="sm" onClick={() => choose(tag)}>
                  <QIconComponent name="lumora_common_system_add1" size={12} />
                  {tag}
                </Button>
              ))}
          </div>
        )}
        <Button
          type="button"
          variant="link"
          size="text"
          disabled={isLoading}
          onClick={() => void recommend()}
        >
          <QIconComponent name="lumora_common_system_optimize" size={16} />
          {t("scriptToVideo.audience.recommend")}
        </Button>
      </div>
    </div>
  );
}
