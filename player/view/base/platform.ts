import { readUserAgent } from "#player/base";

const userAgent = readUserAgent();

export const IS_ANDROID = /android/i.test(userAgent);
export const IS_IPHONE = /iphone|ipod/i.test(userAgent);
export const IS_IPAD = /ipad/i.test(userAgent);
export const IS_IE = /MSIE |Trident\//.test(userAgent);
/** What "mobile" means all over the player's view. */
export const IS_MOBILE = IS_ANDROID || IS_IPHONE || IS_IPAD;
