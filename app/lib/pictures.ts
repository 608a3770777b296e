/** Addresses of pictures that several pages share. */

export { default as BLACK_BG } from "./black.svg";
export { default as BrandBackground } from "./brand-background.svg";
