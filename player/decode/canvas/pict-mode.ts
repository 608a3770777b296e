/** How the picture fits its canvas, as the style `object-fit` has it. */
export enum PictMode {
  contain = 0,
  fill = 1,
  cover = 2,
}
