import { useState } from "react";
import { useTranslation } from "#i18n";
import { Button, QIconComponent, ScrollArea, Tabs, TabsContent, TabsList, TabsTrigger } from "#ui";
import { ConfirmPopover } from "../shared/confirm-popover.tsx";
import { PanelHeader } from "../shared/panel-header.tsx";
import type { StylePreset } from "../state/caption-style.ts";
import { BasicStyleEditor } from "./basic-style-editor.tsx";
import { GlowEditor } from "./glow-editor.tsx";
import { StrokeEditor } from "./stroke-editor.tsx";

interface EditPresetPanelProps {
  editingPreset: StylePreset;
  /** From 1 to 100. */
  fontSize: number;
  isSavingPreset: boolean;
  isUpdatingTemplate: boolean;
  onSavePreset: () => void;
  onUpdateTemplate: () => Promise<unknown>;
  onCancelEdit: () => void;
  onFontSizeChange: (size: number) => void;
}

/** Changes the look of all captions at once; it may then be kept as a style. */
export function EditPresetPanel({
  editingPreset,
  fontSize,
  isSavingPreset,
  isUpdatingTemplate,
  onSavePreset,
  onUpdateTemplate,
  onCancelEdit,
  onFontSizeChange,
}: EditPresetPanelProps) {
  const { t } = useTranslation();
  const [isAsking, setAsking] = useState(false);
  const back = (
    <Button
      variant="icon"
      size="chevron"
      aria-label={t("Back")}
      onClick={editingPreset.isCustom ? undefined : onCancelEdit}
    >
      <QIconComponent name="lumora_common_system_arrowleft_tree" size={14} />
    </Button>
  );
  return (
    <section className="flex size-full flex-col text-sm">
      <PanelHeader
        title={
          <div className="flex min-w-0 items-center gap-2">
            {editingPreset.isCustom ? (
              <ConfirmPopover
                open={isAsking}
                onOpenChange={setAsking}
                question={t("Update the template?")}
                cancelText={t("No")}
                confirmText={isUpdatingTemplate ? t("Updating...") : t("Yes")}
                isWorking={isUpdatingTemplate}
                onCancel={onCancelEdit}
                onConfirm={() => void onUpdateTemplate().finally(() => setAsking(false))}
              >
                {back}
              </ConfirmPopover>
            ) : (
              back
            )}
            <h2 className="truncate font-medium text-lg">{t("Edit Preset")}</h2>
          </div>
        }
        extra={
          <Button size="sm" loading={isSavingPreset} onClick={onSavePreset}>
            {!isSavingPreset && <QIconComponent name="lumora_common_system_add1" size={16} />}
            {isSavingPreset ? t("Saving") : t("Save as a new preset")}
          </Button>
        }
      />
      <Tabs defaultValue="basic" className="flex min-h-0 flex-1 flex-col">
        <TabsList className="mx-6 shrink-0 self-start">
          <TabsTrigger value="basic">{t("Basic")}</TabsTrigger>
          <TabsTrigger value="edges">{t("Edges")}</TabsTrigger>
          <TabsTrigger value="shine">{t("Shine")}</TabsTrigger>
        </TabsList>
        <ScrollArea className="min-h-0 flex-1">
          <TabsContent value="basic">
            <BasicStyleEditor fontSize={fontSize} onFontSizeChange={onFontSizeChange} />
          </TabsContent>
          <TabsContent value="edges">
            <StrokeEditor />
          </TabsContent>
          <TabsContent value="shine">
            <GlowEditor />
          </TabsContent>
        </ScrollArea>
      </Tabs>
    </section>
  );
}
