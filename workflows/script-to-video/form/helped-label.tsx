import { FormLabel } from "#ui";
import { HelpIcon } from "../../wizard/help-icon.tsx";

interface HelpedLabelProps {
  text: string;
  help?: string;
}

/** The label of a field that may need an explanation. */
export function HelpedLabel({ text, help }: HelpedLabelProps) {
  return (
    <div className="flex h-6 items-center gap-1">
      <FormLabel>{text}</FormLabel>
      {help && <HelpIcon text={help} />}
    </div>
  );
}
