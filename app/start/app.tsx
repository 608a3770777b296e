/*
 * Nests what the whole application shares. The error boundary is outermost, so a render error in
 * the title bar or the toaster also empties the window, while the query client is there for the
 * router's pages.
 */
import { QueryClientProvider } from "@tanstack/react-query";
import { ThemeProvider } from "../theme.tsx";
import { DesktopTitleBar } from "./desktop-title-bar.tsx";
import { ErrorBoundary } from "./error-boundary.tsx";
import { GlobalRouter } from "./global-router.tsx";
import { queryClient } from "./query-client.ts";
import { Toaster } from "./toaster.tsx";

export function App() {
  return (
    <ErrorBoundary>
      <ThemeProvider defaultTheme="dark">
        <DesktopTitleBar className="fixed inset-x-0 top-0 z-9999" />
        <Toaster visibleToasts={99} />
        <QueryClientProvider client={queryClient}>
          <GlobalRouter />
        </QueryClientProvider>
      </ThemeProvider>
    </ErrorBoundary>
  );
}
