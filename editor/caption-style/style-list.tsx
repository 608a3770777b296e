import { useAtomValue } from "jotai";
import { useState } from "react";
import { useTranslation } from "#i18n";
import { QIconComponent, ScrollArea, ToggleGroup, ToggleGroupItem } from "#ui";
import { PanelHeader } from "../shared/panel-header.tsx";
import { PresetCard } from "../shared/preset-card.tsx";
import { SliderWithInput } from "../shared/slider-with-input.tsx";
import { useDraggedEdit } from "../shared/use-dragged-edit.ts";
import { customPresetsAtom, type StylePreset, stylePresetsAtom } from "../state/caption-style.ts";
import { relayCaptions, STYLE_DEBOUNCE_MS, setCaptionLines } from "./caption-edits.ts";
import { captionLayoutAtom } from "./present-style.ts";

interface StyleListProps {
  selectedId: string;
  onSelect: (preset: StylePreset) => void;
  onEdit: (preset: StylePreset) => void;
  onDelete: (preset: StylePreset) => Promise<void>;
}

/** The user's own styles, the built-in ones, and where the captions lie. */
export function StyleList({ selectedId, onSelect, onEdit, onDelete }: StyleListProps) {
  const { t } = useTranslation();
  const presets = useAtomValue(stylePresetsAtom);
  const customPresets = useAtomValue(customPresetsAtom);
  const [isExpanded, setExpanded] = useState(true);
  const cards = (list: StylePreset[], remove?: StyleListProps["onDelete"]) => (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(152px,1fr))] gap-2 px-6 pb-2">
      {list.map((preset) => (
        <PresetCard
          key={preset.id}
          preset={preset}
          isSelected={String(preset.id) === selectedId}
          onSelect={onSelect}
          onEdit={onEdit}
          onDelete={remove}
        />
      ))}
    </div>
  );
  return (
    <section className="flex size-full flex-col text-sm">
      <PanelHeader title={t("Style")} />
      {customPresets.length > 0 && (
        <>
          <button
            type="button"
            aria-expanded={isExpanded}
            onClick={() => setExpanded(!isExpanded)}
            className="flex shrink-0 cursor-pointer items-center justify-between px-6 pb-2 text-foreground-secondary hover:text-foreground"
          >
            {t("edtior.style.customize")}
            <QIconComponent
              name={
                isExpanded
                  ? "lumora_common_system_arrowup_caretup"
                  : "lumora_common_system_arrowdown_caretdown"
              }
              size={14}
            />
          </button>
          {isExpanded && (
            <ScrollArea className="flex max-h-[calc(100%-240px)] shrink-0 flex-col">
              {cards(customPresets, onDelete)}
            </ScrollArea>
          )}
        </>
      )}
      <h3 className="shrink-0 px-6 pb-2 text-foreground-secondary">{t("Preset")}</h3>
      <ScrollArea className="min-h-0 flex-1">{cards(presets)}</ScrollArea>
      <CaptionPlace />
    </section>
  );
}

/** How many lines there are at once, and how high they lie. */
function CaptionPlace() {
  const { t } = useTranslation();
  const { lines, position } = useAtomValue(captionLayoutAtom);
  const editDragged = useDraggedEdit(STYLE_DEBOUNCE_MS);
  return (
    <div className="grid shrink-0 grid-cols-[auto_1fr] gap-x-6 gap-y-2 border-t px-6 py-4">
      <span className="text-foreground-secondary">{t("Lines per page")}</span>
      <span className="text-foreground-secondary">{t("Caption position")}</span>
      <ToggleGroup
        type="single"
        value={String(lines)}
        aria-label={t("Lines per page")}
        onValueChange={(value) => {
          if (value === "1" && lines !== 1) setCaptionLines(1);
          if (value === "2" && lines !== 2) setCaptionLines(2);
        }}
      >
        <ToggleGroupItem value="1">{t("One")}</ToggleGroupItem>
        <ToggleGroupItem value="2">{t("Two")}</ToggleGroupItem>
      </ToggleGroup>
      <SliderWithInput
        value={position}
        min={0}
        max={100}
        emptyValue={1}
        onChange={(next) => editDragged(relayCaptions({ position: next }))}
        aria-label={t("Caption position")}
      />
    </div>
  );
}
