import { FormLabel, QIconComponent, SimpleTooltip } from "#ui";

interface HelpedLabelProps {
  text: string;
  /** Explains the field to whoever points at the icon. */
  help?: string;
}

/** The label of a field that may need an explanation. */
export function HelpedLabel({ text, help }: HelpedLabelProps) {
  return (
    <div className="flex h-6 items-center gap-1">
      <FormLabel>{text}</FormLabel>
      {help && (
        <SimpleTooltip content={help}>
          <button type="button" aria-label={help} className="cursor-help text-foreground-tertiary">
            <QIconComponent name="lumora_common_system_help" size={16} />
          </button>
        </SimpleTooltip>
      )}
    </div>
  );
}
