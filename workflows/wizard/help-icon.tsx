import { QIconComponent, SimpleTooltip } from "#ui";

/** Explains the heading beside it. */
export function HelpIcon({ text }: { text: string }) {
  return (
    <SimpleTooltip content={text}>
      <button type="button" aria-label={text} className="cursor-help text-foreground-tertiary">
        <QIconComponent name="lumora_common_system_help" size={16} />
      </button>
    </SimpleTooltip>
  );
}
