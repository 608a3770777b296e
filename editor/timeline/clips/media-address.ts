import { isHoldFrame } from "../../model/tracks.ts";
import { blockmere } from "../../preview/engine/blockmere.ts";

/** The address of a clip's picture or film, in a form that stands in markup and style sheets alike. */
export function mediaAddress(path: string): string {
  const address = blockmere.getAbsoluteUrl(path);
  return isHoldFrame({ path: address }) ? address : new URL(address, location.href).href;
}
