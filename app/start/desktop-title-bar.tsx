/*
 * Draws a drag strip in a desktop shell that has no title bar and moves the page down by its
 * height. Elsewhere it renders nothing and leaves the document's styles alone.
 */
import { useLayoutEffect } from "react";
import { cn } from "#ui";
import { isDesktopShell } from "../desktop.ts";

const DESKTOP_TITLE_BAR_HEIGHT = 38;

interface DesktopTitleBarProps {
  className?: string;
  height?: number;
}

/** The strip by which a desktop window without a title bar is dragged; the page lies below it. */
export function DesktopTitleBar({
  className,
  height = DESKTOP_TITLE_BAR_HEIGHT,
}: DesktopTitleBarProps) {
  const isNeeded = isDesktopShell() && !window.desktopAPI?.hasTitleBar;

  // Runs before the browser paints, so the page does not jump. With the default height the root
  // keeps 100vh in all, of which 38px are padding.
  useLayoutEffect(() => {
    if (!isNeeded) return;
    const { documentElement, body } = document;
    const root = document.getElementById("root");
    const styles = {
      paddingTop: `${height}px`,
      boxSizing: "border-box",
      height: "100vh",
      overflow: "auto",
    };
    documentElement.style.setProperty("--desktop-title-bar-height", `${height}px`);
    body.classList.add("desktop-app");
    Object.assign(root?.style ?? {}, styles);
    return () => {
      documentElement.style.removeProperty("--desktop-title-bar-height");
      body.classList.remove("desktop-app");
      // An empty value removes the inline style, so the style sheets apply again.
      for (const name of Object.keys(styles)) Object.assign(root?.style ?? {}, { [name]: "" });
    };
  }, [isNeeded, height]);

  if (!isNeeded) return null;
  return (
    <div
      className={cn("w-full shrink-0 bg-background [-webkit-app-region:drag]", className)}
      style={{ height }}
    />
  );
}
