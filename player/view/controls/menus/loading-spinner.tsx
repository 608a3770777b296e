/*
 * Renders a fixed nest of styled boxes without props, state or text: a frame, a spinner and a
 * layer with two masks, each around a background of its own.
 */
import { roles } from "../base/roles.ts";

/** Its motion is the style sheet's. */
export function LoadingSpinner() {
  return (
    <div className={roles("loading")}>
      <div className={roles("loading-spinner-frame")}>
        <div className={roles("spinner")}>
          <div className={roles("vesk-layer")}>
            <div className={roles("spinner-mask-1")}>
              <div className={roles("loading-spinner-mask-1-bg")} />
            </div>
            <div className={roles("spinner-mask-2")}>
              <div className={roles("loading-spinner-mask-2-bg")} />
            </div>
          </div>
        </div>
      </div>
    </div>
  );
}
