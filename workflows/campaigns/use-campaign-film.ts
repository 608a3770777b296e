import { useEffect, useEffectEvent, useState } from "react";
import {
  formatLocalDate,
  queryOmniTaskStatus,
  reporter,
  submitText2VideoTask,
  usePolling,
} from "#app";
import type { OmniTaskAnswer } from "#app/contract";
import { useTranslation } from "#i18n";
import { useExpiryNotice } from "../progress/use-expiry-notice.ts";
import type { Campaign } from "./campaigns.ts";

export type FilmState =
  | { status: "empty" | "processing" | "failed" }
  | { status: "succeed"; url: string; type: "image" | "video"; fileName: string };

const POLLING_INTERVAL = 3000;

/** Has the service make a film of a text, and follows it to its end. */
export function useCampaignFilm({ source, PAGE_KEY, generateEvent }: Campaign) {
  const { t } = useTranslation();
  const [state, setState] = useState<FilmState>({ status: "empty" });
  const [task, setTask] = useState({ id: "", title: "" });
  const { data, error, startPolling } = usePolling({
    fetchFn: () => queryOmniTaskStatus({ task_id: task.id, task_type: "omni_video" }),
    validateFn: ({ task_status }) => task_status === "succeed" || task_status === "failed",
    interval: POLLING_INTERVAL,
    startImmediately: false,
  });
  useExpiryNotice(error);

  const follow = useEffectEvent((answer: OmniTaskAnswer) => {
    const { images, videos = [] } = answer.data?.task_result ?? {};
    const [result] = images ?? videos;
    if (answer.task_status === "succeed" && result) {
      const type = images ? "image" : "video";
      const fileName = `${task.title}.${images ? "png" : "mp4"}`;
      setState({ status: "succeed", url: result.url, type, fileName });
    } else if (answer.task_status === "succeed" || answer.task_status === "failed") {
      reporter.onGenerateFailed({ feature: "MORWEN_O1", data: answer });
      setState({ status: "failed" });
    }
  });
  useEffect(() => {
    if (data) follow(data);
  }, [data]);

  const generate = async (prompt: string) => {
    reporter.onEventClick(generateEvent, PAGE_KEY, { prompt });
    setState({ status: "processing" });
    const title = `${t("AI Video")} ${formatLocalDate()}`;
    try {
      const film = { source, prompt, product_ratio: "16:9", title } as const;
      const { task_id: id } = await submitText2VideoTask(film);
      setTask({ id, title });
      startPolling();
    } catch (error) {
      console.error("The film was not asked for:", error);
      reporter.onApiError(error);
      setState({ status: "failed" });
    }
  };
  return { state, generate };
}
