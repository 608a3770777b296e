import { useId, useState } from "react";
import { addScriptStyle, updateScriptStyle, useErrorToast } from "#app";
import type { ScriptStyle } from "#app/contract";
import { useTranslation } from "#i18n";
import {
  Button,
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  Input,
  Textarea,
} from "#ui";

interface ScriptStyleDialogProps {
  /** The one to edit; a new one is written without it. */
  style?: ScriptStyle;
  onClose: () => void;
  /** Until it settles, the list of styles still holds the old text. */
  onStored: () => Promise<unknown>;
}

/** Where the user describes a style of scripts. What was typed stays until it is stored. */
export function ScriptStyleDialog({ style, onClose, onStored }: ScriptStyleDialogProps) {
  const { t } = useTranslation();
  const showError = useErrorToast();
  const id = useId();
  const [title, setTitle] = useState(style?.title ?? "");
  const [content, setContent] = useState(style?.custom_content ?? "");
  const [isSaving, setSaving] = useState(false);
  const isBlank = !title.trim() || !content.trim();
  const isUnchanged = title === style?.title && content === style.custom_content;

  const save = async () => {
    setSaving(true);
    const written = { title, custom_content: content };
    try {
      await (style ? updateScriptStyle({ id: style.id, ...written }) : addScriptStyle(written));
      await onStored();
      onClose();
    } catch (error) {
      showError(error);
      setSaving(false);
    }
  };

  return (
    <Dialog open onOpenChange={(isOpen) => !isOpen && onClose()}>
      <DialogContent
        aria-describedby={undefined}
        onPointerDownOutside={(event) => event.preventDefault()}
      >
        <DialogHeader>
          <DialogTitle>{t("Customize your script style")}</DialogTitle>
        </DialogHeader>
        <label htmlFor={`${id}name`} className="text-sm">
          {t("Name")}
        </label>
        <Input
          id={`${id}name`}
          value={title}
          maxLength={30}
          showCount
          placeholder={t("Enter the name of the script style.")}
          onChange={({ target }) => setTitle(target.value)}
        />
        <label htmlFor={`${id}details`} className="text-sm">
          {t("Details")}
        </label>
        <Textarea
          id={`${id}details`}
          value={content}
          maxLength={600}
          showCount
          className="h-40"
          placeholder={t(
            "Tell AI your desired script style, such as writing approach, hook, script structure, tone...",
          )}
          onChange={({ target }) => setContent(target.value)}
        />
        <DialogFooter className="pt-8">
          <Button onClick={onClose}>{t("Cancel")}</Button>
          <Button
            variant="primary"
            disabled={isBlank || isUnchanged}
            loading={isSaving}
            onClick={() => void save()}
          >
            {t("Save")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
