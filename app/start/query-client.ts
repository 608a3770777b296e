import { focusManager, onlineManager, QueryClient } from "@tanstack/react-query";

/** The one request cache of the page. */
export const queryClient = new QueryClient();

// By itself the cache asks again only when the page was hidden, not after a use of another window.
focusManager.setEventListener((onFocus) => {
  const listener = () => onFocus();
  window.addEventListener("focus", listener);
  document.addEventListener("visibilitychange", listener);
  return () => {
    window.removeEventListener("focus", listener);
    document.removeEventListener("visibilitychange", listener);
  };
});

// By itself it holds every call back while the machine has no network. Then a service on this machine
// answers all the same, and any other call has to fail for the user to learn why.
onlineManager.setEventListener(() => undefined);
