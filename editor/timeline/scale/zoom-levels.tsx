import { useAtom, useAtomValue } from "jotai";
import {
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useState,
} from "react";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { store } from "#app/store";
import { durationAtom } from "../../state/playback.ts";
import {
  unitLengthAtom,
  unitNumAtom,
  unitTimeAtom,
  zoomLevelAtom,
  zoomLevelCountAtom,
} from "../../state/timeline.ts";
import { canZoom, computeLevels, keepLevel, type ZoomLevel } from "./levels.ts";

export interface ZoomLevelsHandle {
  /** One level towards the whole project. */
  scaleZoomIn(): void;
  /** One level closer. */
  scaleZoomOut(): void;
}

interface ZoomLevelsProps {
  /** What isn't timeline of the window's width, in pixels. */
  trackBaseOffset: number;
  /** Called right before the scale changes; it is pixels for each second. */
  onScaleChange: (from: number, to: number) => void;
  ref: Ref<ZoomLevelsHandle>;
}

const NARROWEST_WINDOW = 800;

/** Keeps the scales that the project's length allows, and applies the chosen one. Draws nothing. */
export function ZoomLevels({ trackBaseOffset, onScaleChange, ref }: ZoomLevelsProps) {
  const duration = useAtomValue(durationAtom);
  const [levels, setLevels] = useState<ZoomLevel[]>([]);
  const [index, setIndex] = useAtom(zoomLevelAtom);

  const compute = useEffectEvent(() => {
    if (duration === 0) return;
    const width = Math.max(window.innerWidth, NARROWEST_WINDOW) - trackBaseOffset;
    const computed = computeLevels(duration, width);
    const chosen = levels[index];
    const next = chosen
      ? keepLevel(computed, chosen)
      : { levels: computed, index: Math.min(index, computed.length - 1) };
    setLevels(next.levels);
    store.set(zoomLevelCountAtom, next.levels.length);
    setIndex(next.index);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a wider window alone doesn't zoom
  useLayoutEffect(() => compute(), [duration]);

  const apply = useEffectEvent((level: ZoomLevel) => {
    const scale = store.get(unitLengthAtom);
    if (level.unitLength === scale) return;
    onScaleChange(scale, level.unitLength);
    store.set(unitLengthAtom, level.unitLength);
    store.set(unitTimeAtom, level.unitTime);
    store.set(unitNumAtom, level.unitNum);
  });
  const chosen = levels[index];
  useLayoutEffect(() => {
    if (chosen) apply(chosen);
  }, [chosen]);
  // The next project is opened whole.
  useEffect(() => () => store.set(zoomLevelAtom, 0), []);

  const zoom = (by: 1 | -1) => {
    if (canZoom(duration) && levels[index + by]) setIndex(index + by);
  };
  useImperativeHandle(ref, () => ({
    scaleZoomIn: () => zoom(-1),
    scaleZoomOut: () => zoom(1),
  }));
  useShortcut(SHORTCUT_ACTIONS.TIMELINE_FIT, () =>
    setIndex(
      Math.max(
        0,
        levels.findIndex(({ isOneScreen }) => isOneScreen),
      ),
    ),
  );
  return null;
}
