import { useAtomValue } from "jotai";
import { useEffect, useState } from "react";
import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";
import { projectMetaAtom } from "../state/project.ts";
import { fenceTargetAtom } from "./fence/fence-state.ts";

/** Milliseconds after which the cover says what the picture may wait for. */
const PATIENCE = 10_000;
const LONGEST_ANSWER = 5000;

/**
 * Lies over the preview while its picture is awaited, unless a clip is moved or written there. A picture that
 * comes at once shows none of it.
 *
 * @param film the address that the preview reads
 */
export function LoadingCover({ film }: { film: string }) {
  const { t } = useTranslation();
  const { is_medium_pending: isPending } = useAtomValue(projectMetaAtom);
  const isEditing = useAtomValue(fenceTargetAtom) !== undefined;
  const [isReached, setReached] = useState<boolean>();
  useEffect(() => {
    const cover = new AbortController();
    const timer = setTimeout(async () => {
      const answer = await canFetch(film, cover.signal);
      if (!cover.signal.aborted) setReached(answer);
    }, PATIENCE);
    return () => {
      clearTimeout(timer);
      cover.abort();
      setReached(undefined);
    };
  }, [film]);
  if (isEditing) return null;
  return (
    <div
      role="status"
      aria-label={t("Loading the preview")}
      className="fade-in fill-mode-backwards pointer-events-none absolute inset-0 flex animate-in flex-col items-center justify-center gap-4 bg-mask text-sm text-white delay-300"
    >
      <QIconComponent name="lumora_common_system_loading02" size={32} className="animate-spin" />
      {isReached === false && t("The film can't be reached yet. Please check your network.")}
      {isReached && !isPending && t("The picture takes longer than usual: this computer is busy.")}
    </div>
  );
}

async function canFetch(address: string, signal: AbortSignal): Promise<boolean> {
  try {
    const { ok, body } = await fetch(address, {
      headers: { Range: "bytes=0-0" },
      signal: AbortSignal.any([signal, AbortSignal.timeout(LONGEST_ANSWER)]),
    });
    await body?.cancel();
    return ok;
  } catch {
    return false;
  }
}
