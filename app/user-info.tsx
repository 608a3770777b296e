import { useAtomValue } from "jotai";
import { Avatar as Primitive } from "radix-ui";
import type { AccountInfo } from "#app/contract";
import { useTranslation } from "#i18n";
import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
  QIconComponent,
} from "#ui";
import { LStorage } from "./storage.ts";
import { accountInfoAtom } from "./store.ts";

const nameOf = (account: AccountInfo | null) =>
  account?.nickname || account?.email?.split("@")[0] || "";

const letterOf = (account: AccountInfo | null) =>
  account?.nickname?.charAt(0).toLowerCase() || account?.email?.charAt(0).toUpperCase() || "";

/**
 * Signs out as the page goes. It may first ask the user to stay for work that isn't saved, and saving that
 * needs the sign-in.
 */
function signOut() {
  const removeBearer = () => LStorage.removeBearer();
  // Whoever stays, and leaves another time, doesn't sign out with that.
  const forget = () => window.removeEventListener("pagehide", removeBearer);
  const onAsked = () => window.addEventListener("beforeunload", forget, { once: true });
  window.addEventListener("pagehide", removeBearer);
  window.addEventListener("beforeunload", onAsked, { once: true });
  location.reload();
}

/** The signed-in user, with the menu to sign out. */
export function UserInfo({ mode = "info" }: { mode?: "info" | "avatar" }) {
  const account = useAtomValue(accountInfoAtom);
  const { t } = useTranslation();
  const name = nameOf(account);

  return (
    <DropdownMenu>
      <DropdownMenuTrigger
        aria-label={name || account?.email || t("Sign out")}
        className={cn(
          "flex min-w-0 cursor-pointer items-center gap-2 rounded-full transition-colors hover:bg-hover data-[state=open]:bg-active",
          mode === "info" ? "p-1.5 pr-4 text-sm" : "mx-auto",
        )}
      >
        <Avatar account={account} className="size-7 text-sm" />
        {mode === "info" && <span className="truncate">{name}</span>}
      </DropdownMenuTrigger>
      <DropdownMenuContent side="right" align="end" className="w-60">
        <div className="flex items-center gap-3 px-2 py-2">
          <Avatar account={account} className="size-8 text-sm" />
          <div className="min-w-0">
            <p className="truncate font-medium text-sm">{name}</p>
            <p className="truncate text-foreground-tertiary text-xs">
              {account?.email || t("Email not yet bound")}
            </p>
          </div>
        </div>
        <DropdownMenuSeparator />
        <DropdownMenuItem onSelect={signOut}>
          <QIconComponent name="lumora_common_system_logout" size={16} />
          {t("Sign out")}
        </DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  );
}

function Avatar({ account, className }: { account: AccountInfo | null; className: string }) {
  return (
    <Primitive.Root
      aria-hidden
      className={cn(
        "flex shrink-0 items-center justify-center overflow-hidden rounded-full bg-brand-subtle font-medium text-brand",
        className,
      )}
    >
      <Primitive.Image
        src={account?.head_url || undefined}
        alt=""
        referrerPolicy="no-referrer"
        className="size-full object-cover"
      />
      <Primitive.Fallback>{letterOf(account)}</Primitive.Fallback>
    </Primitive.Root>
  );
}
