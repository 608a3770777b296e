import { useRef } from "react";
import { deleteExportedByTaskId, deleteProject, useErrorToast } from "#app";
import { useTranslation } from "#i18n";
import { ConfirmAlert } from "#ui";
import type { AssetEntry } from "./asset-entries.ts";
import { AssetItemType } from "./items/asset-item.ts";

interface DeleteAlertProps {
  entry: AssetEntry;
  onDeleted: (entry: AssetEntry) => void;
  /** Called when the user decides otherwise, and when the request has ended either way. */
  onClose: () => void;
}

/** Asks, and deletes. Stays open until the service has answered. */
export function DeleteAlert({ entry, onDeleted, onClose }: DeleteAlertProps) {
  const { t } = useTranslation();
  const showError = useErrorToast();
  const isDeleting = useRef(false);

  const remove = async () => {
    if (isDeleting.current) return;
    isDeleting.current = true;
    const { item, origin } = entry;
    const isDraft = item.type === AssetItemType.DRAFT;
    try {
      if (isDraft) await deleteProject(origin.project_id ?? "");
      else await deleteExportedByTaskId(origin.task_id);
      onDeleted(entry);
    } catch (error) {
      showError(error, isDraft ? "delete project error" : "delete exported error");
    }
    onClose();
  };

  return (
    <ConfirmAlert
      open
      title={t("Delete")}
      desc={t(
        "Are you sure you want to delete this project? The file cannot be retrieved after being deleted.",
      )}
      okText={t("Delete")}
      cancelText={t("Cancel")}
      onContinue={() => void remove()}
      onCancel={onClose}
    />
  );
}
