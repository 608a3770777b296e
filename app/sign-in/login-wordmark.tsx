/*
 * Draws the wordmark as a single SVG path, with `title` as its accessible name. The caller's props
 * are spread last, so a passed `fill` or `width` wins over the default, and sizes from a
 * `className` override the width and height attributes.
 */
import type { ComponentProps } from "react";

/** The product's name as a drawing. */
export function LoginWordmark({
  title = "Lumora",
  ...rest
}: ComponentProps<"svg"> & { title?: string }) {
  return (
    <svg viewBox="0 0 145 32" width={145} height={32} fill="white" role="img" {...rest}>
      <title>{title}</title>
      <path d="M0 2h5.2v22.8h12.4v5.2h-17.6zM21.9 9h5.2v11.8a4 4 0 0 0 8 0v-11.8h5.2v11.8a9.2 9.2 0 0 1 -18.4 0zM46 30v-11.8a9.2 9.2 0 0 1 18.4 0v11.8h-5.2v-11.8a4 4 0 0 0 -8 0v11.8zM59.2 30v-11.8a9.2 9.2 0 0 1 18.4 0v11.8h-5.2v-11.8a4 4 0 0 0 -8 0v11.8zM82.5 19.5a10.5 10.5 0 0 1 21 0a10.5 10.5 0 0 1 -21 0zM87.7 19.5a5.3 5.3 0 0 0 10.6 0a5.3 5.3 0 0 0 -10.6 0zM108.8 30v-11.8a9.2 9.2 0 0 1 9.2 -9.2h2.2v5.2h-2.2a4 4 0 0 0 -4 4v11.8zM124 19.5a10.5 10.5 0 0 1 21 0a10.5 10.5 0 0 1 -21 0zM129.2 19.5a5.3 5.3 0 0 0 10.6 0a5.3 5.3 0 0 0 -10.6 0zM139.8 9h5.2v21h-5.2z" />
    </svg>
  );
}
