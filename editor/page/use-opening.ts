import { startTransition, useEffect, useEffectEvent, useRef, useState } from "react";
import { isServiceError, usePolling } from "#app";
import { type ProjectRecord, ServiceErrorCode } from "#app/contract";
import { store } from "#app/store";
import { fetchProject } from "../saving/save-project.ts";
import { showMediaOverview } from "../state/media-overview.ts";
import { projectMetaAtom } from "../state/project.ts";
import { openProject } from "./open-project.ts";

/** Milliseconds between two looks at a project whose thumbnails are still being made. */
const POLLING_INTERVAL = 3000;

interface Opening {
  state: "waiting" | "open" | "missing" | "unreadable";
  /** Why the service didn't answer last time. It is asked again. */
  error: unknown;
}

/**
 * Opens the project from the service's first answer, once the page is ready for it. Later ones only bring what
 * the service has made and found meanwhile: thumbnails, waveform, a lighter copy, the result of the review.
 */
export function useOpening(projectId: string, isReady: boolean): Opening {
  const [state, setState] = useState<Opening["state"]>("waiting");
  const { data, error, stopPolling } = usePolling({
    fetchFn: () => fetchProject(projectId),
    interval: POLLING_INTERVAL,
    validateFn: ({ sprite, waveform_url, is_medium_pending, risk_result = 0 }) =>
      (sprite !== undefined && waveform_url !== undefined && !is_medium_pending) || risk_result > 0,
  });

  /** The state says so only once the page is laid out, and more answers may come before. */
  const isRead = useRef(false);
  const open = useEffectEvent((record: ProjectRecord) => {
    // Without its facts the service is still to look at the film.
    if (isRead.current || !record.media_info) return;
    isRead.current = true;
    try {
      openProject(record);
      // Before the timeline is drawn: without pictures it would read the film for some.
      showOverview(record);
      // In slices, between which the page takes in the header of the film.
      startTransition(() => setState("open"));
    } catch (cause) {
      console.error("construct draft failed:", cause);
      setState("unreadable");
    }
  });
  useEffect(() => {
    if (data && isReady) open(data);
  }, [data, isReady]);

  const isOpen = state === "open";
  const { sprite, waveform_url, risk_result, medium_url, is_medium_pending } = data ?? {};
  // Each answer has a record of its own, mostly the same.
  const sheets = sprite?.urls.join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the sheets stand for their record
  useEffect(() => {
    if (isOpen && data) showOverview(data);
  }, [isOpen, sheets, waveform_url]);
  useEffect(() => {
    if (!isOpen) return;
    store.set(projectMetaAtom, (meta) => ({
      ...meta,
      file_url: medium_url ?? meta.file_url,
      is_medium_pending,
      risk_result,
    }));
  }, [isOpen, medium_url, is_medium_pending, risk_result]);

  const isMissing =
    state === "waiting" &&
    isServiceError(error) &&
    error.detail.code === ServiceErrorCode.NOT_FOUND;
  useEffect(() => {
    if (!isMissing) return;
    setState("missing");
    stopPolling();
  }, [isMissing, stopPolling]);

  return { state, error };
}

function showOverview({ sprite, waveform_url }: ProjectRecord): void {
  if (sprite || waveform_url) showMediaOverview(sprite ?? { urls: [] }, waveform_url);
}
