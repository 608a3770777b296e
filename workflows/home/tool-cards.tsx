import { useNavigate } from "react-router";
import { reporter } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import { cn } from "#ui";
import { AI_TOOL_TABLE, type ToolId } from "../ai-tools/ai-tools.ts";
import { CardGrid } from "./card-grid.tsx";
import springFestival from "./pictures/spring-festival.svg";
import valentine from "./pictures/valentine.svg";

interface Card {
  title: SourceText;
  picture: string;
  path: string;
  report: () => void;
  isFreeTrial?: boolean;
  className?: string;
}

/** A border in a gradient, around whatever background the class names give. */
const gradientOutline =
  "border-transparent before:absolute before:-inset-px before:rounded-[inherit] before:p-px before:[mask:linear-gradient(#000_0_0)_content-box_exclude,linear-gradient(#000_0_0)]";

/** Leads the AI tools, in a coloured frame. */
const NEWEST_TOOL: ToolId = "ai-image-generation";

const cards: readonly Card[] = [
  {
    title: "home.tools.cny",
    picture: springFestival,
    path: "/events/cny",
    report: reporter.onCNYCardClick,
    isFreeTrial: true,
    className: cn(
      gradientOutline,
      "bg-linear-to-r from-[#e2383f33] to-[#f7c35c26] before:bg-linear-to-r before:from-[#e2383f] before:to-[#f7c35c]",
    ),
  },
  {
    title: "home.tools.valentine",
    picture: valentine,
    path: "/events/valentine",
    report: reporter.onValentinesDayCardClick,
    isFreeTrial: true,
    className: cn(
      gradientOutline,
      "bg-linear-to-r from-[#f77aa833] to-[#a05ae026] before:bg-linear-to-r before:from-[#f77aa8] before:to-[#a05ae0]",
    ),
  },
  ...AI_TOOL_TABLE.toSorted(
    (one, other) => Number(other.id === NEWEST_TOOL) - Number(one.id === NEWEST_TOOL),
  ).map(({ id, title, imageUrl, reportCard }) => ({
    title,
    picture: imageUrl,
    path: `/tools/${id}`,
    report: reportCard,
    className: id === NEWEST_TOOL ? cn(gradientOutline, "before:bg-brand-gradient") : undefined,
  })),
];

/** The seasonal campaigns and the AI tools. */
export function ToolCards() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <CardGrid>
      {cards.map(({ title, picture, path, report, isFreeTrial, className }) => (
        <button
          key={path}
          type="button"
          className={cn(
            "relative flex h-20 cursor-pointer items-center gap-3 rounded-xl border bg-card pr-3 pl-4 text-left transition-colors hover:border-brand-hover",
            className,
          )}
          onClick={() => {
            report();
            void navigate(path);
          }}
        >
          <span className="flex min-w-0 flex-1 flex-col items-start gap-1">
            <span className="font-medium text-sm">{t(title)}</span>
            {isFreeTrial && (
              <span className="rounded-full bg-brand-gradient px-2 py-0.5 text-brand-foreground text-xs">
                {t("Free Trial")}
              </span>
            )}
          </span>
          <img src={picture} alt="" className="size-14" />
        </button>
      ))}
    </CardGrid>
  );
}
