import { useAtomValue, useSetAtom } from "jotai";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import {
  accountInfoAtom,
  createAiCaptionsTask,
  needRefreshListAtom,
  reporter,
  useErrorToast,
} from "#app";
import { useTranslation } from "#i18n";
import { Button, DialogClose, DialogFooter, DialogHeader, DialogTitle } from "#ui";
import type { CaptionFileInfo } from "./file-info.ts";
import { type CaptionOptions, OptionsView } from "./options-view.tsx";
import { ProcessingView } from "./processing-view.tsx";

/** Shows the finished progress for a moment before the editor takes its place. */
const LAST_LOOK = 300;

/** Takes a film, then shows how far its captions are. */
export function CaptionSteps({ onFinished }: { onFinished: (projectId: string) => void }) {
  const { t } = useTranslation();
  const [job, setJob] = useState<{ taskId: string; fileInfo: CaptionFileInfo }>();
  const [isFinished, setFinished] = useState(false);
  const finish = useEffectEvent(() => job && onFinished(job.fileInfo.project_id));
  useEffect(() => {
    if (!isFinished) return;
    const timer = setTimeout(() => finish(), LAST_LOOK);
    return () => clearTimeout(timer);
  }, [isFinished]);

  if (!job) return <UploadStep onSubmitted={setJob} />;
  return (
    <>
      <DialogTitle className="sr-only">{t("AI Captions")}</DialogTitle>
      <div className="pt-8">
        <ProcessingView {...job} onFinished={() => setFinished(true)} />
      </div>
    </>
  );
}

interface UploadStepProps {
  onSubmitted: (job: { taskId: string; fileInfo: CaptionFileInfo }) => void;
}

function UploadStep({ onSubmitted }: UploadStepProps) {
  const { t } = useTranslation();
  const account = useAtomValue(accountInfoAtom);
  const [{ fileInfo, lang }, setOptions] = useState<CaptionOptions>({ lang: "" });
  const [isSubmitting, setSubmitting] = useState(false);
  const refreshList = useSetAtom(needRefreshListAtom);
  const isClosed = useRef(false);
  useEffect(() => {
    isClosed.current = false;
    return () => {
      isClosed.current = true;
    };
  }, []);
  const showError = useErrorToast();

  const submit = async (film: CaptionFileInfo) => {
    reporter.onAICaptionSubmitTask();
    setSubmitting(true);
    try {
      const { task_id: taskId } = await createAiCaptionsTask({
        project_id: film.project_id,
        options:
          lang === "auto" ? {} : { language: lang, hot_words: account?.user_preferences?.hotwords },
      });
      // The job of a closed dialog is followed in the library.
      if (isClosed.current) refreshList((count) => count + 1);
      else onSubmitted({ taskId, fileInfo: film });
    } catch (error) {
      showError(error);
      setSubmitting(false);
    }
  };

  return (
    <>
      <DialogHeader>
        <DialogTitle>{t("AI Captions")}</DialogTitle>
      </DialogHeader>
      <OptionsView onChange={setOptions} disabled={isSubmitting} />
      <DialogFooter>
        <DialogClose asChild>
          <Button>{t("Cancel")}</Button>
        </DialogClose>
        <Button
          variant="primary"
          disabled={!fileInfo}
          loading={isSubmitting}
          onClick={() => fileInfo && void submit(fileInfo)}
        >
          {t("Continue")}
        </Button>
      </DialogFooter>
    </>
  );
}
