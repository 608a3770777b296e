import { useAtom } from "jotai";
import { useEffect, useRef } from "react";
import { reporter, useCustomNavigate } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import {
  Button,
  cn,
  type IconName,
  QIconComponent,
  ToolButton,
  type UserGuideHandle,
  UserGuideTooltip,
  userGuideManager,
} from "#ui";
import { ShortcutDialog } from "./shortcut-dialog.tsx";
import { SidePanelType } from "./side-panel-type.ts";

const entries: { type: SidePanelType; label: SourceText; icon: IconName }[] = [
  { type: SidePanelType.Transcription, label: "Transcript", icon: "lumora_common_nav_trim" },
  { type: SidePanelType.Style, label: "Style", icon: "lumora_common_nav_style" },
  { type: SidePanelType.Music, label: "Music", icon: "lumora_common_nav_music" },
  { type: SidePanelType.Text, label: "Text", icon: "lumora_common_system_text03" },
];

interface NavRailProps {
  active: SidePanelType;
  onClick: (type: SidePanelType) => void;
  className?: string;
}

/** Left edge of the editor: home, the side panels, help. */
export function NavRail({ active, onClick, className }: NavRailProps) {
  const { t } = useTranslation();
  const navigate = useCustomNavigate();
  return (
    <nav
      className={cn(
        "flex h-full w-13.5 shrink-0 flex-col items-center justify-between border-r py-4",
        className,
      )}
    >
      <ToolButton
        label={t("Home")}
        icon="lumora_common_system_home_o"
        iconSize={24}
        side="right"
        onClick={() => navigate("/")}
      />
      <div className="flex w-full flex-col gap-2">
        {entries.map(({ type, label, icon }) => (
          <button
            key={type}
            type="button"
            aria-pressed={type === active}
            onClick={() => onClick(type)}
            className="mx-0.5 flex cursor-pointer flex-col items-center gap-1 rounded-md py-2 text-foreground-tertiary outline-none transition-colors hover:bg-hover hover:text-foreground focus-visible:ring-1 focus-visible:ring-ring aria-pressed:bg-active aria-pressed:text-foreground"
          >
            <QIconComponent name={icon} size={24} />
            <span className="max-w-full truncate text-[10px] tracking-tight">{t(label)}</span>
          </button>
        ))}
      </div>
      <div className="flex flex-col gap-2">
        <HelpButton />
        <ShortcutDialog>
          <Button variant="icon" size="icon" aria-label={t("ShortCut")}>
            <QIconComponent name="lumora_common_system_keyboardshortcut" size={24} />
          </Button>
        </ShortcutDialog>
      </div>
    </nav>
  );
}

/** Opens the tutorial, and says so once it has been closed. */
function HelpButton() {
  const { t } = useTranslation();
  const [isTutorialOpen, setTutorialOpen] = useAtom(userGuideManager.dialogGuideOpen);
  const guide = useRef<UserGuideHandle>(null);

  useEffect(() => {
    if (!isTutorialOpen) guide.current?.openTooltip();
  }, [isTutorialOpen]);

  return (
    <UserGuideTooltip ref={guide} userGuideKey="operation_on_close_btn" enabled side="right">
      <Button
        variant="icon"
        size="icon"
        aria-label={t("Help")}
        onClick={() => {
          reporter.onTutorialOpenClick();
          setTutorialOpen(true);
        }}
      >
        <QIconComponent name="lumora_common_system_help" size={24} />
      </Button>
    </UserGuideTooltip>
  );
}
