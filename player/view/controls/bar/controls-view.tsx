/*
 * Puts the player's video layers and the controls into one area and turns pointer events into
 * calls on the control and panel stores. The video layers are DOM nodes of the player, moved in by
 * an effect and listened to natively; the controls are rendered by React over them while they are
 * switched on. The size of the container goes two ways from here: to its font size, which scales
 * the controls, and to the panel store, from which the row of buttons takes its width.
 */
import { useEffect, useLayoutEffect, useRef } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { FloatLayer } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { ErrorPanel } from "../menus/error-panel.tsx";
import { LoadingSpinner } from "../menus/loading-spinner.tsx";
import { PlayerContextMenu } from "../menus/player-context-menu.tsx";
import { useControlBar } from "../state/control-bar.ts";
import { buttonKeys } from "./button-keys.ts";
import { ControlPanel } from "./control-panel.tsx";
import { useDanmakuPlace } from "./danmaku-place.ts";
import { FontSizeObserver } from "./font-size.ts";
import { useVrDrag } from "./vr-drag.ts";

/** The picture with all that lies over it. */
export function ControlsView() {
  const { deps, controls, panel } = useControlBar();
  const { player } = deps;
  const { container } = panel;
  const state = useStore(controls);
  const { contextMenu } = useStore(panel);
  const area = useRef<HTMLDivElement>(null);
  const sendingArea = useRef<HTMLDivElement>(null);
  // The ref is filled while isBelow holds, because the sending area is rendered on that condition
  // at the end.
  const danmaku = useDanmakuPlace(sendingArea);
  useVrDrag(area);
  const isOn = Boolean(state.controls);

  // Prepended, the layers come before the children React renders, so the controls follow them in
  // the document. A layout effect does it before the first paint.
  useLayoutEffect(() => {
    const { videoLayer, videoInteractiveLayer } = player;
    if (videoLayer && videoInteractiveLayer)
      area.current?.prepend(videoLayer, videoInteractiveLayer);
  }, [player]);

  useEffect(() => {
    const sizes = new FontSizeObserver();
    sizes.start(container, [container], ([entry]) => {
      if (entry) panel.update(sizeOf(entry.contentRect));
    });
    return () => sizes.stop();
  }, [container, panel]);

  useEffect(() => {
    // One signal takes all three listeners away together.
    const layer = player.videoInteractiveLayer;
    const listening = new AbortController();
    const { signal } = listening;
    const onClick = () => {
      // The stores are read at the time of the click, so the listeners need not be renewed on each
      // render. The click bubbles from the layer to the document, so an open context menu is still
      // set here and closeAll removes it afterwards: that click closes the menu and doesn't pause
      // the film.
      if (!controls.state.controls || panel.state.contextMenu) return;
      panel.visibility.restart();
      // A tap shows or hides the bar. With a mouse the click plays or pauses, unless the controls
      // are disabled or the VR plugin is active.
      if (IS_MOBILE) panel.togglePanel();
      else if (!controls.state.disabled && !deps.pluginVr?.active) controls.togglePlay();
    };
    // Two clicks come before a double click, so the film has been toggled twice and is back where
    // it was. The double click may also select text on the page, which is undone.
    const onDoubleClick = () => {
      if (!controls.state.controls) return;
      controls.toggleFullscreen();
      document.getSelection()?.removeAllRanges();
    };
    const closeAll = ({ target }: MouseEvent) => {
      panel.update({ contextMenu: undefined });
      // While the volume is set, its panel stays, and what a touch on its button has just opened.
      const opener = `.${roles("panel-button-wrapper")} > [aria-expanded=true]`;
      const keeps = `[data-xq-role=volume-panel], ${opener}`;
      const isKept = target instanceof Element && target.closest(keeps);
      // A click on the picture finds no match and closes the layer. One on the volume panel, or on
      // a button whose layer is open, leaves it.
      if (!isKept) panel.setFloatLayerId(FloatLayer.NONE);
    };
    layer?.addEventListener("click", onClick, { signal });
    layer?.addEventListener("dblclick", onDoubleClick, { signal });
    document.addEventListener("click", closeAll, { signal });
    return () => listening.abort();
  }, [player, controls, panel, deps]);

  useEffect(() => {
    // Without controls the browser's own menu stays available.
    if (!isOn || !controls.showContextMenu) return;
    const open = (event: MouseEvent) => {
      const isInMenu =
        event.target instanceof Element && event.target.closest(`.${roles("context-menu")}`);
      // Returning before preventDefault leaves the browser's menu to a right click inside the
      // player's menu.
      if (isInMenu) return;
      event.preventDefault();
      const { clientX, clientY } = event;
      // On mobile the browser's menu is held back and none is opened in its place.
      if (!IS_MOBILE) panel.update({ contextMenu: { clientX, clientY } });
    };
    container.addEventListener("contextmenu", open);
    return () => container.removeEventListener("contextmenu", open);
  }, [isOn, controls, panel, container]);

  useEffect(() => {
    const { mainContainer } = player;
    if (!state.isFullscreen || !mainContainer) return;
    const { style } = mainContainer;
    // The page may have set its own, and other players on it hear of the fullscreen too.
    const { display } = style;
    // The inline value is put back on leaving fullscreen, and also when the view goes while in it.
    // If there was none, the empty string removes the property again.
    style.display = "flex";
    return () => {
      style.display = display;
    };
  }, [state.isFullscreen, player]);

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: follows the pointer; the play bar has the keys. */}
      <div
        ref={area}
        className={roles("video-area")}
        {...buttonKeys}
        onMouseMove={() => !IS_MOBILE && panel.onPointerMove()}
        onMouseLeave={() => panel.onPointerLeave()}
        onTouchMove={panel.wake}
      >
        {isOn && (
          <>
            {state.waiting && <LoadingSpinner />}
            {contextMenu && <PlayerContextMenu pointer={contextMenu} />}
            {state.error && <ErrorPanel {...state.error} />}
            <ControlPanel danmakuPanel={danmaku.isInPlayBar ? danmaku.panel : undefined} />
          </>
        )}
      </div>
      {danmaku.isBelow && <div ref={sendingArea} className={roles("sending-area")} />}
    </>
  );
}

/**
 * The content rectangle leaves out padding and border, and it is the same width that sets the font
 * size.
 */
const sizeOf = ({ width, height }: DOMRectReadOnly) => ({ width, height });
