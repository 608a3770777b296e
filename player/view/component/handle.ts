/*
 * Builds an object that looks up the current player at each access, so it can outlive one player
 * and serve the next. Listed methods are forwarded, listed statics come from the class even
 * without a player, and other string names count as attributes.
 */
import { tryToSet } from "../attributes.ts";
import { WebPlayer } from "../web-player.ts";
import { attributeOf } from "./props.ts";

const methods = [
  "load",
  "pause",
  "play",
  "screenshot",
  "destroy",
  "requestPictureInPicture",
  "isFullscreen",
  "requestFullscreen",
  "exitFullscreen",
  "isFullscreenAvailable",
] as const;
const statics = ["version", "packVersion", "register", "deregister", "setPirel"];

type Method = (typeof methods)[number];

type Methods = {
  [Name in Method]: (
    ...values: Parameters<WebPlayer[Name]>
  ) => ReturnType<WebPlayer[Name]> | undefined;
};

type Attributes = {
  [Name in Exclude<keyof WebPlayer, Method>]: WebPlayer[Name] | undefined;
};

/** Behaves like the player that the view has at that moment; without one it gives nothing. */
export interface WebPlayerHandle extends Methods, Attributes {}

export function createHandle(current: { readonly current: WebPlayer | undefined }) {
  // The prototype only serves as a target: both traps ignore it, but operations without a trap,
  // such as "in", are answered by it.
  const handle: WebPlayerHandle = new Proxy(WebPlayer.prototype, {
    get(_, name) {
      const player = current.current;
      if (typeof name === "symbol") return undefined;
      // The player is fixed when the method is read, not when it is called. Reflect.apply makes it
      // "this", which would otherwise be the proxy.
      if (methods.some((method) => method === name))
        return (...values: unknown[]) =>
          player && Reflect.apply(Reflect.get(player, name), player, values);
      if (statics.includes(name)) return Reflect.get(WebPlayer, name);
      return player && Reflect.get(player, attributeOf(name));
    },
    set(_, name, value) {
      const player = current.current;
      if (player && typeof name === "string") tryToSet(player, attributeOf(name), value);
      // False would throw a TypeError in strict code, so a write without a player is dropped
      // silently.
      return true;
    },
  });
  return handle;
}
