/*
 * Keeps the open state of the sidebar and hands it, through a context, to whatever is drawn inside
 * the provider. There are two separate flags, one for the column on a wide window and one for the
 * sheet on a narrow one, and a media query decides which of them the toggle turns.
 */
import {
  type ComponentProps,
  createContext,
  use,
  useMemo,
  useState,
  useSyncExternalStore,
} from "react";
import { cn } from "../cn.ts";
import { useFollowedValue } from "../followed-value.ts";

type SidebarState = {
  state: "expanded" | "collapsed";
  /** The window is too narrow for a column, so the sidebar is a sheet over the page. */
  isMobile: boolean;
  openMobile: boolean;
  setOpenMobile: (open: boolean) => void;
  toggleSidebar: () => void;
};

const SidebarContext = createContext<SidebarState | undefined>(undefined);

export function useSidebar(): SidebarState {
  const state = use(SidebarContext);
  if (!state) throw new Error("A part of the sidebar stands outside of SidebarProvider.");
  return state;
}

const NARROW_SCREEN = "(width < 48rem)";

/**
 * Stays outside the component so that its identity never changes; a function made anew at each
 * render would have React unsubscribe and subscribe again each time.
 */
function watchScreen(onChange: () => void) {
  const query = matchMedia(NARROW_SCREEN);
  query.addEventListener("change", onChange);
  return () => query.removeEventListener("change", onChange);
}

/** `open` is the page's choice; the user's own holds until the page makes another. */
export function SidebarProvider({
  open = true,
  className,
  ...props
}: ComponentProps<"div"> & { open?: boolean }) {
  const [isOpen, setOpen] = useFollowedValue(open);
  const [openMobile, setOpenMobile] = useState(false);
  const isMobile = useSyncExternalStore(watchScreen, () => matchMedia(NARROW_SCREEN).matches);

  const sidebar = useMemo<SidebarState>(
    () => ({
      state: isOpen ? "expanded" : "collapsed",
      isMobile,
      openMobile,
      setOpenMobile,
      // Turns just one flag, so closing the sheet does not collapse the column that comes back
      // when the window widens.
      toggleSidebar: () => (isMobile ? setOpenMobile(!openMobile) : setOpen(!isOpen)),
    }),
    [isOpen, setOpen, isMobile, openMobile],
  );
  return (
    <SidebarContext value={sidebar}>
      <div
        className={cn("flex min-h-svh w-full has-data-[variant=inset]:bg-sidebar", className)}
        {...props}
      />
    </SidebarContext>
  );
}
