import { Component, type ReactNode } from "react";
import { reporter } from "../reporter/reporter.ts";
import { accountInfoAtom, store } from "../store.ts";

/** Reports an error of any page and leaves the window empty until it is loaded again. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: Error) {
    // React has written it to the console.
    reporter.onErrorBoundary({
      error: `${error.name}: ${error.message}`,
      href: location.href,
      userAgent: navigator.userAgent,
      ...store.get(accountInfoAtom),
    });
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
