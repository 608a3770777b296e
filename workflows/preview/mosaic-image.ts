/** Squares that show through where a picture is transparent. To be repeated as a background. */
export { default as mosaicImage } from "./mosaic.svg";
