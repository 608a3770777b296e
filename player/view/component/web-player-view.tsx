import {
  type CSSProperties,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { nextClientId } from "../base/identity.ts";
import { WebPlayer } from "../web-player.ts";
import { createHandle, type WebPlayerHandle } from "./handle.ts";
import { optionsOf, type PlayerProps, subscribe, updateAttributes } from "./props.ts";

export interface WebPlayerViewProps extends PlayerProps {
  id?: string;
  className?: string;
  style?: CSSProperties;
  /** Lies under the player's own layers. */
  children?: ReactNode;
  ref?: Ref<WebPlayerHandle>;
}

/**
 * A player in a page. Attributes follow their props; `id`, `plugins` and the callbacks are those of
 * the first render.
 */
export function WebPlayerView(props: WebPlayerViewProps) {
  const { id, className, style, children, ref } = props;
  const [ownId] = useState(nextClientId);
  const player = useRef<WebPlayer>(undefined);
  const written = useRef(props);
  const div = id ?? ownId;
  useImperativeHandle(ref, () => createHandle(player), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: made once, see above.
  useEffect(() => {
    const made = new WebPlayer(`#${CSS.escape(div)}`, optionsOf(props));
    subscribe(made, props);
    player.current = made;
    written.current = props;
    return () => {
      player.current = undefined;
      made.destroy();
    };
  }, []);

  useEffect(() => {
    if (player.current) updateAttributes(player.current, props, written.current);
    written.current = props;
  });

  return (
    // React writes the whole class attribute, so it has to know the player's class too.
    <div id={div} className={`vesk-player ${className ?? ""}`} style={style}>
      {children}
    </div>
  );
}

/** A host app hands over its own player. */
WebPlayerView.setPirel = WebPlayer.setPirel;
