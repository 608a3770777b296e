import { useAtomValue } from "jotai";
import { useEffect, useEffectEvent, useState } from "react";
import { ProportionOptions } from "#app";
import { useTranslation } from "#i18n";
import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuGroup,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
  QIconComponent,
} from "#ui";
import type { AspectRatio } from "../../model/aspect-ratio.ts";
import { getAspect } from "../../model/aspect-ratio.ts";
import { editDraft } from "../../state/history.ts";
import { aspectRatioAtom, draftAtom } from "../../state/model.ts";
import { projectInfoAtom } from "../../state/project.ts";
import { changeAspectRatio } from "./change-aspect-ratio.ts";
import { applyLayoutMode, type LayoutMode, layoutModeOf } from "./layout-mode.ts";

const ORIGINAL_ICON = "lumora_common_system_proportion_original";

const isSame = (a: AspectRatio, b: AspectRatio) => a.num * b.den === b.num * a.den;

interface AspectRatioMenuProps {
  /** Told once the film's size is known, and with every change. */
  onLayoutChange: (layout: LayoutMode) => void;
}

/** The shape of the frame, and how the film lies in it. */
export function AspectRatioMenu({ onLayoutChange }: AspectRatioMenuProps) {
  const { t } = useTranslation();
  const ratio = useAtomValue(aspectRatioAtom);
  const { main } = useAtomValue(draftAtom);
  const { mediaInfo } = useAtomValue(projectInfoAtom);
  const original = mediaInfo && getAspect(mediaInfo.width, mediaInfo.height);
  /** The film's own ratio may also stand among the others: then it counts which one was chosen. */
  const [choice, setChoice] = useState<{ ratio: AspectRatio; isOriginal: boolean }>();
  const isFilmsRatio = original !== undefined && isSame(ratio, original);
  const isOriginal = choice?.ratio === ratio ? choice.isOriginal : isFilmsRatio;

  const [film] = main[0] ?? [];
  const layout = film && layoutModeOf(film);
  const tellLayout = useEffectEvent(onLayoutChange);
  const isFilmKnown = original !== undefined;
  useEffect(() => {
    if (isFilmKnown && layout) tellLayout(layout);
  }, [isFilmKnown, layout]);

  const chooseRatio = (chosen: AspectRatio, isOriginal: boolean) => {
    if (chosen.num === ratio.num && chosen.den === ratio.den) return;
    setChoice({ ratio: chosen, isOriginal });
    changeAspectRatio(chosen);
  };
  const layoutItem = (mode: LayoutMode, name: string) => (
    <DropdownMenuItem
      isActive={layout === mode}
      onSelect={() => {
        if (layout !== mode) editDraft(({ main: [clips] }) => applyLayoutMode(clips, mode));
      }}
    >
      {name}
    </DropdownMenuItem>
  );

  const name = `${ratio.num}:${ratio.den}`;
  const icon = isOriginal
    ? ORIGINAL_ICON
    : ProportionOptions.find(({ value }) => value === name)?.iconName;
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button size="sm" className="data-[state=open]:bg-neutral-5">
          {icon && <QIconComponent name={icon} size={16} />}
          {isOriginal ? t("Original") : name}
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent side="top" align="end" className="w-48">
        <DropdownMenuGroup>
          <DropdownMenuLabel>{t("Aspect ratio")}</DropdownMenuLabel>
          <DropdownMenuItem
            isActive={isOriginal}
            disabled={!original}
            onSelect={() => original && chooseRatio(original, true)}
          >
            <QIconComponent name={ORIGINAL_ICON} size={16} />
            {t("Original")}
          </DropdownMenuItem>
          {ProportionOptions.map(({ value, iconName }) => {
            const [num, den] = value.split(":").map(Number);
            return (
              <DropdownMenuItem
                key={value}
                isActive={!isOriginal && isSame(ratio, { num, den })}
                onSelect={() => chooseRatio({ num, den }, false)}
              >
                <QIconComponent name={iconName} size={16} />
                {value}
              </DropdownMenuItem>
            );
          })}
        </DropdownMenuGroup>
        <DropdownMenuSeparator />
        <DropdownMenuGroup>
          <DropdownMenuLabel>{t("Auto layout")}</DropdownMenuLabel>
          {layoutItem("fill", t("Fill"))}
          {layoutItem("fit", t("Fit"))}
        </DropdownMenuGroup>
      </DropdownMenuContent>
    </DropdownMenu>
  );
}
