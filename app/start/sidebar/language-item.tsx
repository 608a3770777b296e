/*
 * Renders the sidebar row for the language menu, the question about another site and the hint that
 * points the row out. The menu and the question keep their own open states, while useGuide decides
 * on the hint. A flag in LStorage records that the hint is done with; it is set when the user
 * dismisses the hint or when the row is out of sight.
 */
import { useEffect, useRef, useState } from "react";
import { useLocation } from "react-router";
import { getLocale, LanguageMap, switchLocale, useTranslation } from "#i18n";
import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
  Popover,
  PopoverAnchor,
  QIconComponent,
  SidebarMenuItem,
} from "#ui";
import { isUserBusy } from "../../lib/is-user-busy.ts";
import { whenFree } from "../../lib/when-free.ts";
import { LStorage } from "../../storage.ts";
import { SidebarEntry } from "./sidebar-entry.tsx";
import { SwitchSiteAlert } from "./switch-site-alert.tsx";
import { SwitchSiteGuide } from "./switch-site-guide.tsx";

/** A gradient with its inside cut out. */
const gradientFrame =
  "relative before:absolute before:inset-0 before:rounded-md before:bg-brand-gradient before:p-0.5 before:[mask:linear-gradient(#000_0_0)_content-box_exclude,linear-gradient(#000_0_0)]";

/** Chooses the language and the site. A first visit points it out. */
export function LanguageItem() {
  // Called without using its result: the row has to render again when the language changes, so
  // that getLocale is read afresh.
  useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [asksForSite, setAsksForSite] = useState(false);
  const { item, showsGuide, dismissGuide } = useGuide();
  const { pathname } = useLocation();
  // A locale that LanguageMap lacks gets the English entry's name as its label.
  const locale = getLocale();
  return (
    <SidebarMenuItem ref={item}>
      <Popover open={showsGuide}>
        <DropdownMenu open={isOpen} onOpenChange={setOpen}>
          <PopoverAnchor asChild>
            <DropdownMenuTrigger asChild>
              <SidebarEntry
                icon="lumora_common_system_language"
                label={LanguageMap.get(locale) ?? LanguageMap.get("en") ?? ""}
                isActive={isOpen}
                className={cn(showsGuide && gradientFrame)}
              />
            </DropdownMenuTrigger>
          </PopoverAnchor>
          <DropdownMenuContent side="right" align="end" className="w-45">
            {[...LanguageMap].map(([code, name]) => (
              <DropdownMenuItem
                key={code}
                lang={code}
                isActive={code === locale}
                onSelect={() => switchLocale(code)}
              >
                {name}
              </DropdownMenuItem>
            ))}
            <DropdownMenuSeparator />
            <DropdownMenuItem onSelect={() => setAsksForSite(true)}>
              International
              <QIconComponent
                name="lumora_common_system_arrowright"
                size={14}
                className="ml-auto"
              />
            </DropdownMenuItem>
          </DropdownMenuContent>
        </DropdownMenu>
        <SwitchSiteGuide
          dismiss={dismissGuide}
          returnFocus={() => item.current?.querySelector("button")?.focus()}
        />
      </Popover>
      <SwitchSiteAlert open={asksForSite} onOpenChange={setAsksForSite} path={pathname} />
    </SidebarMenuItem>
  );
}

/**
 * Reads the flag at each call, as it may have been set since the last one.
 */
const isGuideDue = () => !LStorage.getSwitchEnvGuideStatus();

function useGuide() {
  const item = useRef<HTMLLIElement>(null);
  // A window that gets wide makes the sidebar anew, perhaps under a dialog.
  const [comesLater] = useState(isUserBusy);
  // With the hint due and the user free, it shows from the first render. With the user busy it
  // starts hidden, and the effect below takes over.
  const [showsGuide, setShowsGuide] = useState(() => isGuideDue() && !comesLater);
  useEffect(() => {
    if (!comesLater || !isGuideDue()) return;
    // Asks again, since the flag may have been set during the wait. What whenFree returns becomes
    // the effect's cleanup.
    return whenFree(0, () => setShowsGuide(isGuideDue()));
  }, [comesLater]);

  const dismissGuide = () => {
    LStorage.setSwitchEnvGuideStatus();
    setShowsGuide(false);
  };

  // Ends the hint when the row is out of sight, as it would point at nothing. The observer also
  // reports once at the start, so a row that begins hidden sets the flag even while the hint is
  // still waiting.
  useEffect(() => {
    if (!item.current || !isGuideDue()) return;
    const watch = new IntersectionObserver((entries) => {
      // Several changes can arrive together: visible alone keeps the hint, visible and then hidden
      // ends it.
      if (entries.every(({ isIntersecting }) => isIntersecting)) return;
      LStorage.setSwitchEnvGuideStatus();
      setShowsGuide(false);
      watch.disconnect();
    });
    watch.observe(item.current);
    return () => watch.disconnect();
  }, []);

  return { item, showsGuide, dismissGuide };
}
