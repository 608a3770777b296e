import { useAtomValue } from "jotai";
import { useEffect, useState } from "react";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";
import { draftAtom } from "../state/model.ts";
import { playheadAtom } from "../state/playback.ts";
import { projectMetaAtom } from "../state/project.ts";
import { blockmere } from "./engine/blockmere.ts";
import { isShownAt, overlaysOf } from "./fence/clip-geometry.ts";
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
  const time = useAtomValue(playheadAtom);
  const [missing, setMissing] = useState<"film" | "clip" | "nothing">();
  useEffect(() => {
    const cover = new AbortController();
    const timer = setTimeout(async () => {
      const answers = [film, ...clipsAt(time)].map((address) => canFetch(address, cover.signal));
      const [hasFilm, ...hasClips] = await Promise.all(answers);
      if (cover.signal.aborted) return;
      if (!hasFilm) setMissing("film");
      else setMissing(hasClips.includes(false) ? "clip" : "nothing");
    }, PATIENCE);
    return () => {
      clearTimeout(timer);
      cover.abort();
      setMissing(undefined);
    };
  }, [film, time]);
  if (isEditing) return null;
  return (
    <div
      role="status"
      aria-label={t("Loading the preview")}
      className="fade-in fill-mode-backwards pointer-events-none absolute inset-0 flex animate-in flex-col items-center justify-center gap-4 bg-mask text-sm text-white delay-300"
    >
      <QIconComponent name="lumora_common_system_loading02" size={32} className="animate-spin" />
      {missing === "film" && t("The film can't be reached yet. Please check your network.")}
      {missing === "clip" && t("A clip can't be reached yet. Please check your network.")}
      {missing === "nothing" &&
        !isPending &&
        t("The picture takes longer than usual: the network is slow, or this computer is busy.")}
    </div>
  );
}

/** Addresses of what lies over the film at a time. */
function clipsAt(time: number): string[] {
  return overlaysOf(store.get(draftAtom)).flatMap(({ clip }) =>
    "path" in clip && isShownAt(clip, time) ? blockmere.getAbsoluteUrl(clip.path) : [],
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
