import { type ComponentType, useLayoutEffect, useState } from "react";

interface Substitutes<Props> {
  /** Has the component's place until then, and tells by `aria-busy` that something is coming. */
  Coming?: ComponentType;
  /**
   * Has its place when the module can't be fetched. Where the component is shown the next time, that is tried
   * again. Left out, the whole window stays empty, as there is no page to show.
   */
  Failed?: ComponentType<Props>;
}

/**
 * A component whose module is fetched when it is first shown. React's own `lazy` isn't used because it holds
 * back what has arrived for up to 300 ms.
 */
export function loadOnUse<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  { Coming = EmptyPlace, Failed }: Substitutes<Props> = {},
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each module, never in a render.
  return function LoadedOnUse(props) {
    const [Loaded, show] = useState(() => loaded);
    useLayoutEffect(() => {
      if (loaded) return;
      load().then(
        (component) => {
          loaded = component;
          show(() => component);
        },
        (error: unknown) => {
          if (Failed) console.error(error);
          show(() => {
            if (Failed) return Failed;
            // Within rendering, where the error boundary sees it.
            throw error;
          });
        },
      );
    }, []);
    return Loaded ? <Loaded {...props} /> : <Coming />;
  };
}

const EmptyPlace = () => <div hidden aria-busy />;
