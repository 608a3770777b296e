import { useAtomValue } from "jotai";
import { useEffect, useState } from "react";
import { addFontStyle, deleteFontStyle, toast, updateFontStyle } from "#app";
import type { FontStyleRecord } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { useFollowedValue } from "#ui";
import { useDraggedEdit } from "../shared/use-dragged-edit.ts";
import {
  customPresetsAtom,
  fontListAtom,
  isStylePanelOpenAtom,
  type StylePreset,
  stylePresetsAtom,
} from "../state/caption-style.ts";
import { editDraft } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { relayCaptions, STYLE_DEBOUNCE_MS, scaleOf, styleCaptions } from "./caption-edits.ts";
import { fontSizeMapper } from "./caption-layout.ts";
import { EditPresetPanel } from "./edit-preset-panel.tsx";
import { fontStyleFromClip } from "./font-style.ts";
import { captionLayoutAtom, captionStyleIdAtom } from "./present-style.ts";
import { StyleList } from "./style-list.tsx";
import { fetchStyles } from "./style-templates.ts";

/** For captions without a style, as they are when the styles didn't come in time. */
function giveFirstStyle(): void {
  const [style] = store.get(stylePresetsAtom);
  if (style) editDraft(styleCaptions(style));
}

/** The side panel for the look of the captions: the styles to choose from, or the editor of one. */
export function StylePanel() {
  const { t } = useTranslation();
  const { scale } = useAtomValue(captionLayoutAtom);
  const [selectedId, select] = useFollowedValue(useAtomValue(captionStyleIdAtom));
  const [editingPreset, setEditingPreset] = useState<StylePreset>();
  const [work, setWork] = useState<"saving" | "updating">();
  const editDragged = useDraggedEdit(STYLE_DEBOUNCE_MS);
  useEffect(() => {
    store.set(isStylePanelOpenAtom, true);
    return () => store.set(isStylePanelOpenAtom, false);
  }, []);
  const hasStyles = useAtomValue(stylePresetsAtom).length > 0;
  useEffect(() => {
    if (!hasStyles) void fetchStyles("Failed to fetch font styles:");
    // Not after an Undo, which could else go no further.
    else if (store.get(captionStyleIdAtom) === "") giveFirstStyle();
  }, [hasStyles]);

  /** Gives the present look to the service, then closes the editor. */
  const keepStyle = async (
    kind: NonNullable<typeof work>,
    send: (style: FontStyleRecord) => Promise<unknown>,
    failure: string,
  ): Promise<boolean> => {
    const [caption] = store.get(draftAtom).subtitle[0] ?? [];
    if (!caption) return false;
    setWork(kind);
    try {
      await send(fontStyleFromClip(caption, fontSizeMapper, store.get(fontListAtom)));
      await fetchStyles("Failed to refresh font styles:");
      // The user may have gone back and opened another one meanwhile.
      setEditingPreset((present) => (present === editingPreset ? undefined : present));
      return true;
    } catch (error) {
      console.error(failure, error);
      toast.error(failure);
      return false;
    } finally {
      setWork(undefined);
    }
  };
  const saveStyle = async () => {
    const isSaved = await keepStyle(
      "saving",
      (style) => addFontStyle([style]),
      t("Failed to save template!"),
    );
    const [newest] = store.get(customPresetsAtom);
    if (isSaved && newest) select(String(newest.id));
  };
  const updateStyle = ({ id }: StylePreset) =>
    keepStyle(
      "updating",
      (style) => updateFontStyle([{ ...style, id: String(id) }]),
      t("Failed to update template!"),
    );

  const deleteStyle = async ({ id }: StylePreset) => {
    const lastStyle = store.get(captionStyleIdAtom);
    try {
      await deleteFontStyle([String(id)]);
    } catch (error) {
      toast.error(t("Failed to delete template!"));
      throw error;
    }
    store.set(customPresetsAtom, (presets) => presets.filter((preset) => preset.id !== id));
    const [next] = [...store.get(customPresetsAtom), ...store.get(stylePresetsAtom)];
    // What was chosen while the service answered stays.
    const isSelected = String(id) === selectedId && store.get(captionStyleIdAtom) === lastStyle;
    if (isSelected && next) editDraft(styleCaptions(next));
  };

  if (!editingPreset)
    return (
      <StyleList
        selectedId={selectedId}
        onSelect={(preset) => editDraft(styleCaptions(preset))}
        onEdit={setEditingPreset}
        onDelete={deleteStyle}
      />
    );
  return (
    <EditPresetPanel
      editingPreset={editingPreset}
      fontSize={Math.round(fontSizeMapper.unmap(scale))}
      isSavingPreset={work === "saving"}
      isUpdatingTemplate={work === "updating"}
      onSavePreset={saveStyle}
      onUpdateTemplate={() => updateStyle(editingPreset)}
      onCancelEdit={() => setEditingPreset(undefined)}
      onFontSizeChange={(size) => editDragged(relayCaptions({ scale: scaleOf(size) }))}
    />
  );
}
