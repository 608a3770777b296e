/*
 * Finds the control panel of the danmaku plugin and decides where it belongs. The position comes
 * from plain objects, not from React state, so attribute events force a new render that reads them
 * again. For a place below the film the hook moves the panel itself; for the play bar it returns
 * the panel for the caller to pass on.
 */
import { type RefObject, useEffect, useReducer, useState } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { listen } from "../../plugin/listen.ts";
import { DanmakuControlsPos } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";

/** Where the controls of a plugin for passing comments sit: in the play bar, or below the film. */
export function useDanmakuPlace(sendingArea: RefObject<HTMLElement | null>) {
  const { deps, controls } = useControlBar();
  const { isFullscreen, isWindowFullscreen } = useStore(controls);
  const [panel, setPanel] = useState<HTMLElement>();
  // The count itself is not used; raising it is what makes the component render.
  const [, readAgain] = useReducer((count: number) => count + 1, 0);
  const { player, options, pluginDanmaku } = deps;

  useEffect(() => {
    // The plugin may be installed after this one.
    const timer = setTimeout(() => setPanel(pluginDanmaku?.getControlPanelDom()));
    const stop = listen(player, {
      "attribute:change:danmakucontrolspos": readAgain,
      "attribute:change:danmakucontrolsposfullscreen": readAgain,
      "attribute:change:disabledanmaku": readAgain,
    });
    // Without clearing the timer, a view that goes at once would still ask the plugin for its
    // panel.
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [player, pluginDanmaku]);

  const isEnabled = !IS_MOBILE && pluginDanmaku !== undefined && player.disableDanmaku !== true;
  const isFull = isFullscreen || isWindowFullscreen;
  // Filling the window counts as fullscreen here, so both follow the same setting.
  const place = isFull ? options.danmakuControlsFull : options.danmakuControls;
  const isBelow = isEnabled && place === DanmakuControlsPos.BOTTOM;

  useEffect(() => {
    if (!isBelow || !panel) return;
    panel.classList.add(roles("sending-area-controls"));
    // The caller renders the area in the same commit that makes isBelow true, so the ref is set
    // when this effect runs.
    sendingArea.current?.append(panel);
    // The node stays the plugin's and may move to the play bar next, where this class must not
    // follow it.
    return () => panel.classList.remove(roles("sending-area-controls"));
  }, [isBelow, panel, sendingArea]);

  // With any other position both flags are false and the panel is placed nowhere.
  return { panel, isBelow, isInPlayBar: isEnabled && place === DanmakuControlsPos.PLAY_BAR };
}
