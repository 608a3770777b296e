import { type SourceText, useTranslation } from "#i18n";
import {
  Button,
  type IconName,
  QIconComponent,
  Tabs,
  TabsList,
  TabsTrigger,
  ToolButton,
  UserGuideTooltip,
} from "#ui";
import { PanelHeader } from "../../shared/panel-header.tsx";
import { SubtitleExportMenu } from "../phrasing/subtitle-export-menu.tsx";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** What folds out under the header: smart trim, subtitle phrasing, or the correction of all matches. */
export type TranscriptTool = "SpecialWords" | "Rephrase" | "Correction";

const views: { view: TranscriptViewMode; label: SourceText; icon: IconName }[] = [
  { view: "transcript", label: "Trim", icon: "lumora_common_system_trim02" },
  { view: "subtitle", label: "Caption", icon: "lumora_common_system_cc_caption" },
];

interface TranscriptHeaderProps {
  viewMode: TranscriptViewMode;
  onViewModeChange: (viewMode: TranscriptViewMode) => void;
  tool: TranscriptTool | undefined;
  onToolChange: (tool: TranscriptTool | undefined) => void;
}

/** Chooses how the transcript is shown, and opens the tools for it. */
export function TranscriptHeader({
  viewMode,
  onViewModeChange,
  tool,
  onToolChange,
}: TranscriptHeaderProps) {
  const { t } = useTranslation();
  const toggle = (pressed: TranscriptTool) => onToolChange(pressed === tool ? undefined : pressed);
  const chooseView = (value: string) => {
    const chosen = views.find(({ view }) => view === value);
    if (chosen) onViewModeChange(chosen.view);
  };

  return (
    <PanelHeader
      title={
        <Tabs value={viewMode} onValueChange={chooseView}>
          <UserGuideTooltip userGuideKey="toggle_in_editor_header" enabled side="bottom">
            <TabsList style="gradient-bottom">
              {views.map(({ view, icon, label }) => (
                <TabsTrigger key={view} value={view} className="gap-1.5">
                  <QIconComponent name={icon} size={16} />
                  {t(label)}
                </TabsTrigger>
              ))}
            </TabsList>
          </UserGuideTooltip>
        </Tabs>
      }
      extra={
        viewMode === TranscriptViewMode.transcript ? (
          <UserGuideTooltip userGuideKey="smarttrim_in_editor_header" enabled side="bottom">
            <Button
              variant="icon"
              size="icon"
              aria-label={t("Smart trim")}
              aria-expanded={tool === "SpecialWords"}
              onClick={() => toggle("SpecialWords")}
              className="aria-expanded:bg-active"
            >
              <QIconComponent name="lumora_common_system_aitrim" size={16} />
            </Button>
          </UserGuideTooltip>
        ) : (
          <div className="flex gap-1">
            <SubtitleExportMenu />
            <ToolButton
              label={t("Subtitle phrasing")}
              icon="lumora_common_system_configuration_settings"
              aria-expanded={tool === "Rephrase"}
              onClick={() => toggle("Rephrase")}
              className="aria-expanded:bg-active"
            />
          </div>
        )
      }
    />
  );
}
