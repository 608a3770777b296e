import { useState } from "react";
import { PROJECT_NAME_MAX_LEN } from "#app";
import { useTranslation } from "#i18n";
import { SimpleTooltip, ToolButton } from "#ui";
import { WordInput } from "../shared/word-input.tsx";

interface ProjectTitleProps {
  title: string;
  onChange: (name: string) => void;
}

/** The project's name, to be changed in its place. */
export function ProjectTitle({ title, onChange }: ProjectTitleProps) {
  const { t } = useTranslation();
  const [isEditing, setEditing] = useState(false);
  if (!title) return null;

  if (isEditing) {
    const rename = (text: string) => {
      setEditing(false);
      // Blanks alone would leave nothing to press for the next change.
      const name = text.trim();
      if (name) onChange(name);
    };
    return (
      <WordInput
        className="w-64"
        defaultValue={title}
        maxLength={PROJECT_NAME_MAX_LEN}
        onConfirm={rename}
        onCancel={() => setEditing(false)}
      />
    );
  }
  return (
    <div className="flex min-w-0 items-center gap-1">
      <SimpleTooltip content={title}>
        <h1 className="max-w-60 truncate">{title}</h1>
      </SimpleTooltip>
      <ToolButton
        label={t("Rename")}
        icon="lumora_common_system_edit"
        size="chevron"
        onClick={() => setEditing(true)}
      />
    </div>
  );
}
