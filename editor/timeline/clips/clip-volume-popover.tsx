import { useState } from "react";
import { VolumeSlider } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, Popover, PopoverContent, PopoverTrigger, QIconComponent } from "#ui";

interface ClipVolumePopoverProps {
  /** 1 is the sound's own loudness. */
  volume: number;
  onChange: (volume: number) => void;
  className?: string;
}

/** The volume of a clip, behind a small button. */
export function ClipVolumePopover({ volume, onChange, className }: ClipVolumePopoverProps) {
  const { t } = useTranslation();
  /** The last one that was to be heard: a muted clip goes back to it. */
  const [heard, setHeard] = useState(volume);
  const change = (next: number) => {
    if (next === volume) return;
    if (next > 0) setHeard(next);
    onChange(next);
  };
  return (
    <Popover>
      <PopoverTrigger asChild>
        <Button
          variant="normal"
          size="chevron"
          aria-label={t("Volume")}
          className={cn("absolute", className)}
        >
          <QIconComponent name="lumora_common_system_volume" size={14} />
        </Button>
      </PopoverTrigger>
      <PopoverContent side="top" hideWhenDetached className="w-56 p-3">
        <VolumeSlider
          value={volume}
          volumeCache={volume > 0 ? volume : heard}
          showNumber
          onChange={change}
        />
      </PopoverContent>
    </Popover>
  );
}
