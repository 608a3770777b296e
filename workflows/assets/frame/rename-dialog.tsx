import { type KeyboardEvent, useState } from "react";
import { PROJECT_NAME_MAX_LEN } from "#app";
import { useTranslation } from "#i18n";
import {
  Button,
  cn,
  Dialog,
  DialogClose,
  DialogContent,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  Input,
} from "#ui";

interface RenameDialogProps {
  /** The name so far. */
  title: string;
  onCancel: () => void;
  onContinue: (name: string, isUnchanged: boolean) => void;
}

/** Asks for a new name. Mounted for each question anew. */
export function RenameDialog({ title, onCancel, onContinue }: RenameDialogProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(title);
  const name = text.trim();
  const isValid = name.length > 0 && name.length <= PROJECT_NAME_MAX_LEN;
  const isFull = text.length >= PROJECT_NAME_MAX_LEN;
  const submit = () => onContinue(name, name === title);
  const submitOnEnter = ({ key, nativeEvent }: KeyboardEvent) => {
    // An Enter that ends the composition of a word belongs to the keyboard's own window.
    if (key === "Enter" && !nativeEvent.isComposing && isValid) submit();
  };
  return (
    <Dialog open onOpenChange={onCancel}>
      <DialogContent aria-describedby={undefined} className="w-1/4 min-w-90 max-w-none">
        <DialogHeader>
          <DialogTitle>{t("Rename")}</DialogTitle>
        </DialogHeader>
        <div>
          <Input
            size="lg"
            value={text}
            maxLength={PROJECT_NAME_MAX_LEN}
            placeholder={t("Project Name")}
            aria-label={t("Project Name")}
            autoFocus
            className={cn(isFull && "border-negative!")}
            onChange={({ target }) => setText(target.value)}
            onKeyDown={submitOnEnter}
          />
          {isFull && (
            <p role="status" className="pt-1 text-negative text-xs">
              {t("The project name cannot exceed 50 characters")}
            </p>
          )}
        </div>
        <DialogFooter>
          <DialogClose asChild>
            <Button type="button" size="lg">
              {t("Cancel")}
            </Button>
          </DialogClose>
          <Button type="button" variant="primary" size="lg" disabled={!isValid} onClick={submit}>
            {t("Sure")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
