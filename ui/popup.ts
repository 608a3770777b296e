/** How a panel that opens beside its trigger comes and goes: fade, zoom, and a slide off its side. */
export const popupMotion =
  "origin-(--radix-popper-transform-origin) duration-150 motion-safe:data-[state=open]:animate-in motion-safe:data-[state=closed]:animate-out data-[state=open]:fade-in-0 data-[state=closed]:fade-out-0 data-[state=open]:zoom-in-95 data-[state=closed]:zoom-out-95 data-[side=bottom]:slide-in-from-top-2 data-[side=left]:slide-in-from-right-2 data-[side=right]:slide-in-from-left-2 data-[side=top]:slide-in-from-bottom-2";

/** The distance that such a panel keeps from the window's edges, and from the desktop window's title strip. */
const insideWindow = {
  // Read with each opening: the strip comes after this file.
  get top() {
    const strip = document.documentElement.style.getPropertyValue("--desktop-title-bar-height");
    return 8 + (Number.parseFloat(strip) || 0);
  },
  right: 8,
  bottom: 8,
  left: 8,
};

/** Where such a panel stands, unless it says otherwise. */
export const besideTrigger = { sideOffset: 4, collisionPadding: insideWindow };
