import { useAtomValue } from "jotai";
import { type MouseEvent, type RefObject, useEffect, useRef, useState } from "react";
import { getMaterialDetail } from "#app";
import { store } from "#app/store";
import type { TrackModel } from "../model/track-model.ts";
import { previewDraftAtom } from "../state/hidden-clip.ts";
import { aspectRatioAtom, draftAtom, selectedClipsAtom } from "../state/model.ts";
import {
  assetAndVolumeRecordAtom,
  currentTimeAtom,
  durationAtom,
  hasPictureAtom,
  playerStatusAtom,
  playheadAtom,
} from "../state/playback.ts";
import { previewAddress, projectMetaAtom } from "../state/project.ts";
import { blockmere } from "./engine/blockmere.ts";
import { hitTestClip, isText } from "./fence/clip-geometry.ts";
import { FenceOverlay } from "./fence/fence-overlay.tsx";
import { finishRelease, holdClip, onPreviewDrawn, startTyping } from "./fence/fence-state.ts";
import { clearOverlayVideos, syncOverlayVideos } from "./fence/overlay-videos.ts";
import { LoadingCover } from "./loading-cover.tsx";
import { RiskNotice, StartFailedNotice } from "./notices.tsx";
import { PreviewPlayerCanvas } from "./preview-player-canvas.tsx";
import type { PreviewPlayerHandle } from "./preview-player-handle.ts";
import { usePreviewBox } from "./use-preview-box.ts";

interface PreviewMonitorProps {
  playerRef: RefObject<PreviewPlayerHandle | null>;
  /** Called once, when the first frame is drawn. */
  onMonitorReady?: () => void;
}

/** The edited film, above the timeline. */
export function PreviewMonitor({ playerRef, onMonitorReady }: PreviewMonitorProps) {
  const area = useRef<HTMLDivElement>(null);
  const drawn = useRef<TrackModel>(null);
  const box = usePreviewBox(area);
  const { x, y, width, height } = box;
  const draft = useAtomValue(previewDraftAtom);
  const { num, den } = useAtomValue(aspectRatioAtom);
  const duration = useAtomValue(durationAtom);
  const volumes = useAtomValue(assetAndVolumeRecordAtom);
  const { risk_result: risk = 0 } = useAtomValue(projectMetaAtom);
  const [state, setState] = useState<"loading" | "shown" | "failed">("loading");
  const [isBuffering, setBuffering] = useState(false);
  const [attempt, setAttempt] = useState(0);

  useEffect(() => playerRef.current?.updateVolume(volumes), [playerRef, volumes]);
  useEffect(() => {
    if (duration > 0) return;
    store.set(currentTimeAtom, 0);
    store.set(playerStatusAtom, "paused");
  }, [duration]);
  const { video } = draft;
  useEffect(() => {
    syncOverlayVideos(video.flat().flatMap(({ type, path }) => (type === "video" ? path : [])));
  }, [video]);
  useEffect(() => clearOverlayVideos, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the film stops when the frame takes another shape.
  useEffect(() => playerRef.current?.pause(), [playerRef, num, den]);

  const clipUnder = ({ clientX, clientY }: MouseEvent) => {
    const { left = 0, top = 0 } = area.current?.getBoundingClientRect() ?? {};
    const [pressX, pressY] = [clientX - left - x, clientY - top - y];
    return hitTestClip(pressX, pressY, store.get(draftAtom), store.get(playheadAtom), box);
  };

  // Without a player there is no picture to wait for.
  const awaitPicture = () => setState((last) => (last === "failed" ? last : "loading"));

  const isBlocked = risk > 0 && risk % 2 === 1;
  const hasFilm = duration > 0;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Enter opens a text too
    <div
      ref={area}
      className="relative size-full overflow-hidden"
      onContextMenu={(press) => press.preventDefault()}
      onDoubleClick={(press) => {
        // The film's canvas, or the one in which a clip is moved; not a menu over them.
        if (!(press.target instanceof HTMLCanvasElement)) return;
        const clip = clipUnder(press)?.clip;
        if (clip && isText(clip)) startTyping(clip.base.base.id);
      }}
    >
      <div style={{ left: x, top: y, width, height }} className="absolute">
        {isBlocked ? (
          <RiskNotice />
        ) : (
          <PreviewPlayerCanvas
            key={attempt}
            ref={playerRef}
            draft={draft}
            width={width}
            height={height}
            onSeek={awaitPicture}
            onDraftTaken={awaitPicture}
            onBuffering={() => setBuffering(true)}
            onCurrentTimeChange={(time) => {
              store.set(currentTimeAtom, time);
              setBuffering(false);
              if (playerRef.current?.isReady) setState("shown");
            }}
            onStatusChange={(status) => {
              store.set(playerStatusAtom, status);
              setBuffering(false);
            }}
            onInit={storeBackground}
            onLoadModel={(loaded) => !loaded && finishRelease()}
            onRerendered={(model) => {
              drawn.current = model;
              onPreviewDrawn(model);
            }}
            onCanvasClick={(press) => {
              const target = clipUnder(press);
              if (!target) return;
              playerRef.current?.pause();
              holdClip(target.clip.base.base.id);
              store.set(selectedClipsAtom, [target.id]);
            }}
            onReady={() => {
              drawn.current = draft;
              setState("shown");
              store.set(hasPictureAtom, true);
              onMonitorReady?.();
            }}
            onStartFailed={() => setState("failed")}
          />
        )}
      </div>
      {!isBlocked && <FenceOverlay area={area} preview={box} drawn={drawn} playerRef={playerRef} />}
      {!isBlocked && hasFilm && (state === "loading" || isBuffering) && (
        <LoadingCover film={blockmere.getAbsoluteUrl(previewAddress(draft.main[0][0].path))} />
      )}
      {!isBlocked && state === "failed" && (
        <StartFailedNotice
          onRetry={() => {
            setState("loading");
            setAttempt(attempt + 1);
          }}
        />
      )}
    </div>
  );
}

/** Gives the engine the picture around the film, which the draft only names. */
async function storeBackground({ main }: TrackModel): Promise<void> {
  const filePath = main[0]?.[0]?.base.paddingAreaOptions?.image?.path;
  if (!filePath) return;
  const { url, width, height } = await getMaterialDetail(filePath);
  await blockmere.storeFile({ url, filePath, assetInfo: { width, height } });
}
