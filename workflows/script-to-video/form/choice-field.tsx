import type { ComponentProps } from "react";
import type { Control } from "react-hook-form";
import { FormControl, FormField, FormMessage, SimpleSelect } from "#ui";
import type { ScriptConfigValues } from "./config-values.ts";
import { HelpedLabel } from "./helped-label.tsx";

interface ChoiceFieldProps extends Pick<ComponentProps<typeof SimpleSelect>, "options"> {
  control: Control<ScriptConfigValues>;
  name: "aspectRatio" | "videoLength" | "language";
  label: string;
  help?: string;
}

/** One of several values. */
export function ChoiceField({ control, name, label, help, options }: ChoiceFieldProps) {
  return (
    <FormField
      control={control}
      name={name}
      render={({ field: { onChange, ...field } }) => (
        <>
          <HelpedLabel text={label} help={help} />
          <FormControl>
            <SimpleSelect {...field} options={options} onValueChange={onChange} />
          </FormControl>
          <FormMessage />
        </>
      )}
    />
  );
}
