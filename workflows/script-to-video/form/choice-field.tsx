import type { ReactNode } from "react";
import type { Control } from "react-hook-form";
import {
  FormControl,
  FormField,
  FormMessage,
  Select,
  SelectContent,
  SelectItem,
  SelectTrigger,
  SelectValue,
} from "#ui";
import type { ScriptConfigValues } from "./config-values.ts";
import { HelpedLabel } from "./helped-label.tsx";

interface ChoiceFieldProps {
  control: Control<ScriptConfigValues>;
  name: "aspectRatio" | "videoLength" | "language";
  label: string;
  help?: string;
  options: readonly { value: string; label: ReactNode }[];
}

/** One of several values. */
export function ChoiceField({ control, name, label, help, options }: ChoiceFieldProps) {
  return (
    <FormField
      control={control}
      name={name}
      render={({ field: { onChange, ref, ...field } }) => (
        <>
          <HelpedLabel text={label} help={help} />
          <Select {...field} onValueChange={onChange}>
            <FormControl>
              <SelectTrigger ref={ref}>
                <SelectValue />
              </SelectTrigger>
            </FormControl>
            <SelectContent>
              {options.map(({ value, label }) => (
                <SelectItem key={value} value={value}>
                  <span className="flex items-center gap-2">{label}</span>
                </SelectItem>
              ))}
            </SelectContent>
          </Select>
          <FormMessage />
        </>
      )}
    />
  );
}
