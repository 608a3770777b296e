import { useQueryClient } from "@tanstack/react-query";
import { useNavigate } from "react-router";
import type { TokenAnswer } from "#app/contract";
import { homePath } from "../router/paths.ts";
import { LStorage } from "../storage.ts";

/** How every sign-in ends: the token is kept, and the gate above the home page loads the account. */
export function useFinishSignIn(onSuccess?: () => void): (answer: TokenAnswer) => void {
  const navigate = useNavigate();
  const requestCache = useQueryClient();
  return ({ access_token }) => {
    // It may hold what somebody else saw here before their sign-in expired.
    requestCache.clear();
    LStorage.setBearer(access_token);
    onSuccess?.();
    void navigate(homePath, { replace: true });
  };
}
