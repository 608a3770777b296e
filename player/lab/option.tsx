import { Switch } from "#ui";

interface OptionProps {
  label: string;
  value: boolean;
  onChange(value: boolean): void;
}

export function Option({ label, value, onChange }: OptionProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control.
    <label className="flex cursor-pointer items-center gap-2">
      <Switch checked={value} onCheckedChange={onChange} />
      {label}
    </label>
  );
}
