import type { Connect, Plugin } from "vite";

/** The home page's address is the base path without its last slash, which Vite wouldn't know. */
export function serveHomePage(): Plugin {
  const addSlash =
    (base: string): Connect.NextHandleFunction =>
    (request, _response, next) => {
      const [path, ...query] = request.url?.split("?") ?? [];
      if (`${path}/` === base) request.url = [base, ...query].join("?");
      next();
    };
  return {
    name: "home-page",
    configureServer: ({ config, middlewares }) => void middlewares.use(addSlash(config.base)),
    configurePreviewServer: ({ config, middlewares }) =>
      void middlewares.use(addSlash(config.base)),
  };
}
