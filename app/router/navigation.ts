import { useEffect } from "react";
import { type NavigateOptions, type To, useLocation, useNavigate } from "react-router";
import { generateUrl } from "./generate-url.ts";
import { DEFAULT_INDEX } from "./paths.ts";

/**
 * Navigates to a path together with the current query; to a location record as it is; or by a number
 * of steps through the history.
 */
export function useCustomNavigate(): (target: To | number, options?: NavigateOptions) => void {
  const navigate = useNavigate();
  const { search } = useLocation();
  return (target, options = {}) => {
    if (typeof target === "number") void navigate(target);
    else if (typeof target === "string") void navigate(generateUrl(target, search), options);
    else void navigate(target, options);
  };
}

export function Redirect({ to = DEFAULT_INDEX }: { to?: string }) {
  const navigate = useCustomNavigate();
  useEffect(() => navigate(to, { replace: true }));
  return null;
}
