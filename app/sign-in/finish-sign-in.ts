import { useQueryClient } from "@tanstack/react-query";
import { useNavigate } from "react-router";
import { toast } from "sonner";
import type { TokenAnswer } from "#app/contract";
import { homePath } from "../router/paths.ts";
import { LStorage } from "../storage.ts";

/** Marks the notice of a sign-in that failed: the next failure replaces it, and success takes it away. */
export const failedSignIn = { id: "failed-sign-in" };

/** How every sign-in ends: the token is kept, and the gate above the home page loads the account. */
export function useFinishSignIn(onSuccess?: () => void): (answer: TokenAnswer) => void {
  const navigate = useNavigate();
  const requestCache = useQueryClient();
  return ({ access_token }) => {
    toast.dismiss(failedSignIn.id);
    // It may hold what somebody else saw here before their sign-in expired.
    requestCache.clear();
    LStorage.setBearer(access_token);
    onSuccess?.();
    void navigate(homePath, { replace: true });
  };
}
