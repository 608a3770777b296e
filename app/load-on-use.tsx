import { type ComponentType, useLayoutEffect, useState } from "react";

/**
 * A component whose module is fetched when it is first shown. React's own `lazy` isn't used because it holds
 * back what has arrived for up to 300 ms.
 * @param Placeholder has its place until then, and tells by `aria-busy` that something is coming
 */
export function loadOnUse<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Placeholder: ComponentType = EmptyPlace,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;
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
    return Loaded ? <Loaded {...props} /> : <Placeholder />;
  };
}

const EmptyPlace = () => <div hidden aria-busy />;
