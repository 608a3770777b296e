import { Outlet } from "react-router";
import { MobileGuide } from "./mobile-guide.tsx";

const isPhone = () => /\b(iPhone|iPod|Android\b.*\bMobile)\b/.test(navigator.userAgent);

/** The signed-in pages need a desktop's window; a phone gets a word about that instead. */
export function ContentController() {
  return isPhone() ? <MobileGuide /> : <Outlet />;
}
