/*
 * Renders an alert from an error's code and message, with a retry button that calls `refresh` of
 * the bar's controls. It keeps no state of its own: the title and the button's words come from
 * `deps.text`, and the error comes in as props.
 */
import type { PlayerError } from "../../base/events.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { Icon } from "../parts/icon.tsx";
import { useControlBar } from "../state/control-bar.ts";

/**
 * Counts the message alone; the code in front of it is printed in full. With an empty message,
 * `trimEnd` takes off the space that would follow the code.
 */
const MAX_ERROR_MESSAGE_LENGTH = 64;

/** Covers the film with what went wrong, and offers to load it again. */
export function ErrorPanel({ code, message = "" }: Partial<PlayerError>) {
  const { deps, controls } = useControlBar();
  return (
    <div role="alert" className={roles("error-alert")}>
      <Icon name="error" className={roles("error-icon")} color="#333" />
      <div className={roles("error-title")}>{deps.text(ControlsText.ERROR_PANEL_TITLE)}</div>
      <div className={roles("error-message")}>
        {`${code} ${message.slice(0, MAX_ERROR_MESSAGE_LENGTH)}`.trimEnd()}
      </div>
      <button type="button" className={roles("error-retry")} onClick={controls.refresh}>
        <Icon name="retry" className={roles("error-retry-icon")} color="#333" />
        <span>{deps.text(ControlsText.ERROR_PANEL_RETRY_BTN)}</span>
      </button>
    </div>
  );
}
