import { cn } from "#ui";
import { CardTitle } from "../frame/card.tsx";

interface AssetTitleProps {
  title: string;
  /** Whether the card opens something: then the title does so for the keyboard. */
  canClick: boolean;
}

/** One line, with the whole title in its tooltip. Its press is handled by the card around it. */
export function AssetTitle({ title, canClick }: AssetTitleProps) {
  const look = "block max-w-full truncate text-left";
  return (
    <CardTitle className="font-medium text-sm leading-5" title={title}>
      {canClick ? (
        <button type="button" className={cn(look, "cursor-pointer")}>
          {title}
        </button>
      ) : (
        <span className={look}>{title}</span>
      )}
    </CardTitle>
  );
}
