import { ControlsText } from "../base/texts.ts";

/** In the order in which they are offered. */
const rates = [2, 1.5, 1.25, 1, 0.75, 0.5];

export const PLAYBACK_RATES = rates.map((val) => ({ val, label: val === 2 ? "2.0" : `${val}` }));

type Text = (key: ControlsText) => string;

export function playbackRates(text: Text) {
  return PLAYBACK_RATES.map(({ val, label }) => ({
    val,
    label: val === 1 ? text(ControlsText.PLAYBACK_RATE_NORMAL) : label,
  }));
}

/** Of the button, which says what it is for while the film plays as usual. */
export function labelOfRate(rate: number, text: Text): string {
  if (rate === 1) return text(ControlsText.PLAYBACK_RATE_SHORT);
  return PLAYBACK_RATES.find(({ val }) => val === rate)?.label ?? `${rate}`;
}
