import { useId } from "react";
import { ImageProportionOptions } from "#app";
import { SimpleSelect } from "#ui";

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
      <SimpleSelect
        aria-labelledby={titleId}
        options={ImageProportionOptions}
        value={value}
        onValueChange={onChange}
      />
    </section>
  );
}
