import { ButtonState } from "../base/enums.ts";

/** What a control is drawn in. */
export function colorOf(look: ButtonState): string {
  return look === ButtonState.HOVER ? "#1280FF" : "#FFF";
}
