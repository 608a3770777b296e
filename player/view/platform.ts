/** What kind of device a user agent names. "Mobile" means the same all over the player's view. */
export function readPlatform(userAgent: string) {
  const isAndroid = /android/i.test(userAgent);
  const isIphone = /iphone|ipod/i.test(userAgent);
  const isIpad = /ipad/i.test(userAgent);
  return {
    isAndroid,
    isIphone,
    isIpad,
    isIe: /MSIE |Trident\//.test(userAgent),
    isMobile: isAndroid || isIphone || isIpad,
  };
}

const platform = readPlatform(globalThis.navigator?.userAgent ?? "");

export const IS_ANDROID = platform.isAndroid;
export const IS_IPHONE = platform.isIphone;
export const IS_IPAD = platform.isIpad;
export const IS_IE = platform.isIe;
export const IS_MOBILE = platform.isMobile;
