/*
 * Lays out sample pictures as buttons, marks the one clicked last and tells the parent its index.
 * The mark is kept here and not passed in, so the parent can't move or clear it through the props.
 */
import { useState } from "react";
import { useTranslation } from "#i18n";
import { cn, Skeleton } from "#ui";
import { mosaicImage } from "../preview/mosaic-image.ts";

export interface Sample {
  /**
   * Serves as the React key, so it must be unique within the list.
   */
  id: string;
  result_url: string;
}

interface SampleGridProps {
  samples: readonly Sample[];
  /**
   * Gets the place in samples, counted from 0, while the label read aloud counts from 1. A second
   * click on the same sample calls it again.
   */
  onSelect: (index: number) => void;
}

/** Pictures that a form can be filled from. */
export function SampleGrid({ samples, onSelect }: SampleGridProps) {
  const { t } = useTranslation();
  // Undefined until the first click, so no sample starts out marked.
  const [selected, setSelected] = useState<number>();
  return (
    <div className="m-auto flex w-full max-w-159 flex-col gap-6 p-6">
      <h2 className="text-center font-medium text-lg">{t("Try a sample")}</h2>
      <div className="flex flex-wrap justify-center gap-6">
        {samples.map(({ id, result_url }, index) => (
          <button
            key={id}
            type="button"
            aria-label={`${t("Try a sample")} ${index + 1}`}
            aria-pressed={index === selected}
            className={cn(
              "h-57.5 w-40.5 cursor-pointer overflow-hidden rounded-xl transition-shadow hover:ring-2 hover:ring-brand-hover",
              index === selected && "ring-2 ring-brand",
            )}
            style={{ backgroundImage: `url("${mosaicImage}")` }}
            onClick={() => {
              setSelected(index);
              onSelect(index);
            }}
          >
            <Skeleton variant="image" width="100%" height="100%">
              <img src={result_url} alt="" />
            </Skeleton>
          </button>
        ))}
      </div>
    </div>
  );
}
