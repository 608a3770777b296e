import {
  type MouseEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { TrackModel } from "../model/track-model.ts";
import type { PreviewPlayerHandle } from "./preview-player-handle.ts";
import { type PreviewEvents, PreviewSession } from "./preview-session.ts";

interface PreviewPlayerCanvasProps extends PreviewEvents {
  draft: TrackModel;
  /** In pixels. */
  width: number;
  height: number;
  onCanvasClick?: (press: MouseEvent, canvas: HTMLCanvasElement) => void;
  ref?: Ref<Handle>;
}

/** Missing until the canvas is there. */
type Handle = PreviewPlayerHandle | null;

/** The draft, played on a canvas. */
export function PreviewPlayerCanvas({
  draft,
  width,
  height,
  onCanvasClick,
  ref,
  ...events
}: PreviewPlayerCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [session, setSession] = useState<PreviewSession | null>(null);
  const latestEvents = useEffectEvent(() => events);

  useLayoutEffect(() => {
    if (!canvas.current) return;
    const newSession = new PreviewSession(canvas.current, () => latestEvents());
    setSession(newSession);
    return () => newSession.end();
  }, []);
  useImperativeHandle<Handle, Handle>(ref, () => session, [session]);
  useEffect(() => session?.show(draft), [session, draft]);

  return (
    <canvas
      id="player"
      ref={canvas}
      // The engine draws the bottom row first.
      style={{ width, height, transform: "scaleY(-1)" }}
      className="block"
      onClick={(press) => onCanvasClick?.(press, press.currentTarget)}
    />
  );
}
