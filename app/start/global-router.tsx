/*
 * Maps the paths to pages that load on use, through nested routes that each render an outlet for
 * the next. The store comes first, then the account check, the phone check and the layout.
 * Password reset and the wait list lie outside the account check, and the sign-in pages lie
 * outside the phone check, so a phone can still show them. The federated login handler stands
 * beside the routes and is mounted whatever the path.
 */
import { GoogleOAuthProvider } from "@react-oauth/google";
import { Provider } from "jotai";
import { BrowserRouter, Outlet, Route, Routes } from "react-router";
import {
  CNY,
  loadHome,
  loadHomeAssets,
  loadProcess,
  loadTools,
  loadWaitList,
  Valentine,
} from "#workflows";
import { loadOnUse } from "../load-on-use.tsx";
import { Redirect } from "../router/navigation.ts";
import { DEFAULT_NEW_PATH, GOOGLE_AUTH_CLIENT_ID } from "../settings.ts";
import { FederateLoginHandler } from "../sign-in/federated/federate-login-handler.tsx";
import { RequireAuth } from "../sign-in/require-auth.tsx";
import { store } from "../store.ts";
import { CommonLayout } from "./common-layout.tsx";
import { ContentController } from "./content-controller.tsx";
import { loadEditor } from "./load-editor.ts";

/**
 * Made once, outside any component: a call during rendering would give a new component type each
 * time, and React would discard the page's state.
 */
const LoginRoute = loadOnUse(
  async () => (await import("../sign-in/login/login-page.tsx")).LoginPage,
);
/**
 * One page serves two routes: pageType 0 at /register and pageType 1 at /reset-password.
 */
const RegisterRoute = loadOnUse(
  async () => (await import("../sign-in/register/register-page.tsx")).RegisterPage,
);

const Home = loadOnUse(loadHome);
const HomeAssets = loadOnUse(loadHomeAssets);
const Process = loadOnUse(loadProcess);
const Tools = loadOnUse(loadTools);
const WaitList = loadOnUse(loadWaitList);
/**
 * Its loader also expects the project in the address and provides the render engine before it
 * hands over the page.
 */
const Editor = loadOnUse(loadEditor);

/** For whoever works on the application. */
const developmentPages = import.meta.env.DEV && {
  "/kit": loadOnUse(async () => {
    // Reached in development only. In a production build DEV is false, so developmentPages is
    // false too and the router adds no routes for it.
    const { KitPage } = await import("#ui/kit-page");
    const { kitSections } = await import("../lab/kit-sections.tsx");
    return () => <KitPage more={kitSections} />;
  }),
  "/lab/preview": loadOnUse(async () => (await import("#editor-kernel/lab")).PreviewLabPage),
  "/lab/player": loadOnUse(async () => (await import("#player/lab")).PlayerLabPage),
};

/**
 * The paths below are relative to the basename, which load-editor.ts has to put before its own
 * pattern because it matches the full address.
 */
export function GlobalRouter() {
  return (
    <BrowserRouter basename={DEFAULT_NEW_PATH} useTransitions={false}>
      <GoogleOAuthProvider clientId={GOOGLE_AUTH_CLIENT_ID}>
        <FederateLoginHandler />
      </GoogleOAuthProvider>
      <Routes>
        <Route element={<StoreController />}>
          {Object.entries(developmentPages || {}).map(([path, Page]) => (
            <Route key={path} path={path} element={<Page />} />
          ))}
          <Route path="/reset-password" element={<RegisterRoute pageType={1} />} />
          <Route path="/wait-list" element={<WaitList />} />
          <Route element={<RequireAuth />}>
            <Route path="/login" element={<LoginRoute />} />
            <Route path="/register" element={<RegisterRoute pageType={0} />} />
            <Route element={<ContentController />}>
              <Route element={<UnifiedMiddleware />}>
                <Route element={<CommonLayout />}>
                  <Route path="/" element={<Home />} />
                  <Route path="/asset" element={<HomeAssets />} />
                  <Route path="/process/:feature" element={<Process />} />
                  <Route path="/tools/:tool" element={<Tools />} />
                  <Route path="/editor/:projectId" element={<Editor />} />
                  <Route path="/events/cny" element={<CNY />} />
                  <Route path="/events/valentine" element={<Valentine />} />
                  <Route path="*" element={<Redirect to="/" />} />
                </Route>
              </Route>
            </Route>
          </Route>
        </Route>
      </Routes>
    </BrowserRouter>
  );
}

/**
 * Hooks below use the same store that the error boundary reads without a hook, so both see one
 * account.
 */
function StoreController() {
  return (
    <Provider key="Tessaly" store={store}>
      <Outlet />
    </Provider>
  );
}

/** For what all signed-in pages need before their layout shows; so far that is nothing. */
function UnifiedMiddleware() {
  return <Outlet />;
}
