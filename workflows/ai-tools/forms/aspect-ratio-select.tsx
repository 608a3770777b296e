import { useId } from "react";
import { ImageProportionOptions } from "#app";
import { QIconComponent, Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "#ui";

interface AspectRatioSelectProps {
  title: string;
  value: string;
  onChange: (ratio: string) => void;
}

/** The ratios of the pictures that the tools make. */
export function AspectRatioSelect({ title, value, onChange }: AspectRatioSelectProps) {
  const titleId = useId();
  return (
    <section className="flex flex-col gap-2">
      <h3 id={titleId} className="text-sm">
        {title}
      </h3>
      <Select value={value} onValueChange={onChange}>
        <SelectTrigger aria-labelledby={titleId}>
          <SelectValue />
        </SelectTrigger>
        <SelectContent>
          {ImageProportionOptions.map(({ value, iconName }) => (
            <SelectItem key={value} value={value}>
              <span className="flex items-center gap-2">
                <QIconComponent name={iconName} size={16} />
                {value}
              </span>
            </SelectItem>
          ))}
        </SelectContent>
      </Select>
    </section>
  );
}
