import { useEffect, useEffectEvent, useState } from "react";
import { convertToSystemTimezone, getErrorMsgFromServer, toast } from "#app";
import { useTranslation } from "#i18n";
import { QIconComponent, SimpleTooltip } from "#ui";
import {
  lastSaveTime,
  OUTDATED_EVENT,
  SAVE_ERROR_EVENT,
  SAVED_EVENT,
  SAVING_EVENT,
} from "./save-events.ts";

/** Milliseconds for which a save is shown at least. */
const SHOWN_SAVING = 500;

/** Tells whether the project is being saved, and when that was done last. */
export function AutoSaveStatus({ projectId }: { projectId: string }) {
  const { t } = useTranslation();
  const [isSaving, setSaving] = useState(false);
  const tellFailure = useEffectEvent((failure: Event) => {
    const reason = failure instanceof CustomEvent ? getErrorMsgFromServer(failure.detail) : "";
    toast.info(t("保存失败"), { description: reason });
  });

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const showSaving = () => {
      clearTimeout(timer);
      setSaving(true);
    };
    const showSaved = () => {
      clearTimeout(timer);
      timer = setTimeout(() => setSaving(false), SHOWN_SAVING);
    };
    const showFailure = (failure: Event) => {
      tellFailure(failure);
      showSaved();
    };
    document.addEventListener(SAVING_EVENT, showSaving);
    document.addEventListener(SAVED_EVENT, showSaved);
    document.addEventListener(SAVE_ERROR_EVENT, showFailure);
    document.addEventListener(OUTDATED_EVENT, showSaved);
    return () => {
      clearTimeout(timer);
      document.removeEventListener(SAVING_EVENT, showSaving);
      document.removeEventListener(SAVED_EVENT, showSaved);
      document.removeEventListener(SAVE_ERROR_EVENT, showFailure);
      document.removeEventListener(OUTDATED_EVENT, showSaved);
    };
  }, []);

  if (isSaving) return <QIconComponent name="lumora_common_system_uploading" size={16} />;
  const time = lastSaveTime(projectId);
  // One that was just opened is saved too, whenever that was.
  const when = time > 0 ? `${convertToSystemTimezone(time).timeString} ` : "";
  return (
    <SimpleTooltip content={when + t("Auto saved")}>
      <span role="img" aria-label={t("Auto saved")}>
        <QIconComponent name="lumora_common_system_uploadsuccess" size={16} />
      </span>
    </SimpleTooltip>
  );
}
