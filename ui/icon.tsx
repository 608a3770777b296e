/*
 * Draws icons either as SVG that refers to a shared symbol or as a picture with an optional dark
 * variant. A name is looked up in the registry by QIconComponent, and Icon then picks the drawing
 * by the entry's kind. Both kinds take size and colour through iconStyle and are hidden from
 * screen readers, whatever the caller passes.
 */
import { type HTMLAttributes, useLayoutEffect } from "react";
import { cn } from "./cn.ts";
import {
  type IconEntry,
  type IconName,
  icons,
  type RasterIcon,
  type VectorIcon,
} from "./icons/registry.ts";
import { iconStyle, injectSymbol } from "./icons/runtime.ts";

interface IconLook extends Omit<HTMLAttributes<Element>, "color" | "children"> {
  /** Pixels, or any length. */
  size?: number | string;
  color?: string;
  /** Whether the icon may change with a dark system colour scheme; on unless switched off. */
  darkMode?: boolean;
}

export function IconSVG({
  config,
  darkMode = true,
  className,
  size,
  color,
  style,
  ...rest
}: IconLook & { config: VectorIcon }) {
  const [, symbolName, , , darkColor] = config;
  const symbolId = `svg-${symbolName}`;
  // Runs before the browser paints, so the symbol is there when the icon first shows. injectSymbol
  // skips an id already in the page, so of two configs with the same symbol name the first one
  // stays.
  useLayoutEffect(() => injectSymbol(symbolId, config), [symbolId, config]);
  return (
    <svg
      {...rest}
      className={cn("svgfont", symbolId, darkMode && darkColor && `${symbolId}-dual`, className)}
      style={iconStyle(size, color, style)}
      aria-hidden="true"
    >
      <use href={`#${symbolId}`} />
    </svg>
  );
}

export function IconPNG({
  config,
  darkMode = true,
  className,
  size,
  color,
  style,
  ...rest
}: IconLook & { config: RasterIcon }) {
  // Either image may be empty: without a dark one there is no <source>, and without a light one
  // the dark one serves always.
  const [, image, darkImage] = config;
  return (
    <picture>
      {darkMode && darkImage && <source srcSet={darkImage} media="(prefers-color-scheme:dark)" />}
      <img
        {...rest}
        alt=""
        className={cn("svgfont", className)}
        src={image || darkImage}
        style={iconStyle(size, color, style)}
        aria-hidden="true"
      />
    </picture>
  );
}

export function Icon({ config, ...look }: IconLook & { config: IconEntry }) {
  return config[0] === 0 ? (
    <IconSVG config={config} {...look} />
  ) : (
    <IconPNG config={config} {...look} />
  );
}

interface QIconComponentProps extends Omit<IconLook, "color"> {
  name: IconName;
  /** The surrounding text colour unless given. */
  color?: string | null;
}

/** Draws an icon by its name. It is decoration: the control around it carries the text. */
export function QIconComponent({
  name,
  size = 24,
  color,
  className = "",
  ...rest
}: QIconComponentProps) {
  // A name that is not in the registry draws nothing instead of failing.
  const config = icons[name];
  if (!config) return null;
  // null and undefined both become "currentColor". Set inline, it outranks the icon's own colour
  // rules in the style sheet, so the icon takes the colour of the text around it.
  return (
    <Icon
      config={config}
      size={size}
      color={color ?? "currentColor"}
      className={className}
      {...rest}
    />
  );
}
