import { useQuery } from "@tanstack/react-query";
import { useAtomValue } from "jotai";
import { useEffect, useState } from "react";
import { Navigate, Outlet, useLocation } from "react-router";
import { initReporter, reporter } from "../reporter/reporter.ts";
import { loginPath } from "../router/paths.ts";
import { accountQueries } from "../service/accounts.ts";
import { LStorage } from "../storage.ts";
import { accountInfoAtom, store } from "../store.ts";
import { checkAccount } from "./check-account.ts";
import { useNoAnswerNotice } from "./no-answer-notice.ts";
import { WaitingScreen } from "./waiting-screen.tsx";

/** Read at each question, as another window may have signed in or out. */
const canAsk = () => Boolean(LStorage.getBearer()) || store.get(accountInfoAtom) !== null;

const isSignInPath = (path: string) => /^\/(login|register)(\/|$)/.test(path);

/** Shows the pages below it to a signed-in user, and the sign-in pages to everybody. */
export function RequireAuth() {
  const { pathname } = useLocation();
  const account = useAtomValue(accountInfoAtom, { store });
  const hasToken = Boolean(LStorage.getBearer());
  const { error, isFetched, refetch } = useQuery({
    queryKey: accountQueries.token().queryKey,
    queryFn: checkAccount,
    enabled: canAsk,
    retry: false,
    refetchOnWindowFocus: "always",
  });

  useNoAnswerNotice(account, error);

  useEffect(() => {
    if (account) reporter.updateUserId(account.email || account.id);
    else initReporter();
  }, [account]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each page asks again.
  useEffect(() => {
    if (canAsk()) void refetch({ cancelRefetch: false });
  }, [pathname]);

  // Another window may have signed in somebody else, for whom the pages start afresh.
  if (account) return <Outlet key={account.id} />;
  if (hasToken && !isFetched) return <FirstCheck />;
  return isSignInPath(pathname) ? <Outlet /> : <Navigate to={loginPath} replace />;
}

function FirstCheck() {
  const [progress, setProgress] = useState(13);
  useEffect(() => {
    const timer = setTimeout(setProgress, 500, 80);
    return () => clearTimeout(timer);
  }, []);
  return <WaitingScreen progress={progress} />;
}
