import { type ReactNode, useLayoutEffect, useRef } from "react";
import { useStore } from "../../base/store.ts";
import { topOn } from "../base/pointer-fraction.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";

/** Pixels between the layer and the top of the player. */
const MARGIN = 5;

interface PopupLayerProps {
  className?: string;
  xqRole?: string;
  children: ReactNode;
}

/** Opens above a button of the play bar. In a low player it is lower, and its content scrolls. */
export function PopupLayer({ className = "", xqRole, children }: PopupLayerProps) {
  const { controls, deps, panel } = useControlBar();
  const { showProgress } = useStore(controls);
  const { height } = useStore(panel);
  const layer = useRef<HTMLDivElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the room depends on the player's height.
  useLayoutEffect(() => {
    const button = layer.current?.parentElement;
    if (!layer.current || !button) return;
    const { style, offsetTop, offsetHeight } = layer.current;
    const top = topOn(panel.container, button, deps.pluginRotate?.outerRotate);
    style.maxHeight = `${top + offsetTop + offsetHeight - MARGIN}px`;
  }, [height, panel, deps]);

  return (
    <div
      ref={layer}
      data-xq-role={xqRole}
      className={`${roles("bottom-popup-layer", !showProgress && "bottom-popup-layer-low-pos")} ${className}`}
    >
      {children}
    </div>
  );
}
