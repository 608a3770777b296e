import { useTranslation } from "#i18n";
import {
  Button,
  type IconName,
  Popover,
  PopoverContent,
  PopoverTrigger,
  QIconComponent,
} from "#ui";
import { updateTranscriptBroll } from "../edits/broll-marks.ts";
import type { BrollIndicator, BrollType } from "../transcript/model/broll-indicator.ts";

const icons: Partial<Record<string, IconName>> = {
  audio: "lumora_common_system_music_sound",
  photo: "lumora_common_system_picture_photo",
  video: "lumora_common_system_youtube_video",
  emoji: "lumora_common_system_emoji",
} satisfies Record<BrollType, IconName>;

interface BrollIndicatorBadgeProps {
  indicator: BrollIndicator;
  /** Key of the word that is marked. */
  wordId: string;
  canInteract: boolean;
}

/** Says before a word that material starts with it, and removes the material. */
export function BrollIndicatorBadge({ indicator, wordId, canInteract }: BrollIndicatorBadgeProps) {
  const { t } = useTranslation();
  const remove = () =>
    updateTranscriptBroll(indicator, {
      action: "reject",
      wordId,
    });
  return (
    <Popover>
      <PopoverTrigger asChild>
        <Button
          variant="icon"
          size="none"
          disabled={!canInteract}
          aria-label={t("Added material")}
          className="mx-0.5 size-5 align-middle text-brand"
        >
          <QIconComponent name={icons[indicator.brollType] ?? "basic_cur_conversation"} size={16} />
        </Button>
      </PopoverTrigger>
      <PopoverContent side="top" className="p-1">
        <Button variant="ghost" size="sm" data-immune onClick={remove}>
          <QIconComponent name="lumora_common_system_delete" size={14} />
          {t("Remove")}
        </Button>
      </PopoverContent>
    </Popover>
  );
}
