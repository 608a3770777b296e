import type { ReactNode } from "react";
import { cn } from "#ui";
import { WINDOW_HEIGHT } from "../../desktop.ts";
import { WEBSITE_URL } from "../../settings.ts";
import { LoginBanner } from "../banner/login-banner.tsx";
import logo from "../logo.png?inline";
import { LoginFooter } from "./login-footer.tsx";

/** The frame of the sign-in pages. Their drawings are made for a dark ground, whatever the theme. */
export function SignInLayout({ children }: { children: ReactNode }) {
  return (
    <div className={cn("dark flex bg-background", WINDOW_HEIGHT)}>
      <LoginBanner />
      <div className="flex min-w-0 flex-1 flex-col overflow-y-auto p-8">
        <a href={WEBSITE_URL} target="_blank" rel="noreferrer" className="self-start rounded-md">
          <img src={logo} alt="Lumora" width={112} />
        </a>
        <main className="mx-auto my-auto flex w-90 max-w-full flex-col py-8">{children}</main>
        <LoginFooter />
      </div>
    </div>
  );
}
