import { type ComponentType, useLayoutEffect, useState } from "react";

/**
 * A component whose module is fetched when it is first shown. Its place stays empty until then. React's
 * own `lazy` isn't used because it holds back what has arrived for up to 300 ms.
 */
export function loadOnUse<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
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
        (error: unknown) =>
          show(() => {
            // Within rendering, where the error boundary sees it.
            throw error;
          }),
      );
    }, []);
    return Loaded && <Loaded {...props} />;
  };
}
