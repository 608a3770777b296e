/*
 * Draws icons as inline SVG. `Icon` looks up a shape by name in `drawings` and sets it into a
 * common frame, which gives it size, colour and line style. The keys of that table are also the
 * type of the permitted names, so a new entry is all that a new icon needs.
 */
import type { ReactNode } from "react";

/**
 * Four corners, as text and not as an element, so that arrows can be joined to it in one path.
 * What follows has to begin with a move, as `M9 9` does.
 */
const FRAME = "M12 8H8V12M26 8H30V12M30 26V30H26M12 30H8V26";
/**
 * Elements are never changed once made, so one can stand in several drawings.
 */
const screen = <rect x="7" y="10" width="24" height="18" rx="2" />;
const speaker = <path d="M8 15.5V22.5H12.5L18.5 27.5V10.5L12.5 15.5Z" />;
/**
 * Serves both `refresh` and `retry`; a change here shows in both.
 */
const arrowRound = <path d="M28.5 13.5A11 11 0 1 0 30 19M29.5 7.5V14H23" />;

/** Lines on a box of 38 by 38. */
const drawings = {
  play: <path d="M13 10.5V27.5L27 19Z" fill="currentColor" />,
  pause: <path d="M14 11V27M24 11V27" strokeWidth="4" />,
  "enter-fullscreen": <path d={`${FRAME}M9 9L15 15M29 9L23 15M29 29L23 23M9 29L15 23`} />,
  "exit-fullscreen": (
    <path d="M15 11V15H11M23 11V15H27M27 23H23V27M11 23H15V27M15 15L9 9M23 15L29 9M23 23L29 29M15 23L9 29" />
  ),
  volume: (
    <>
      {speaker}
      <path d="M22.5 15.5A5 5 0 0 1 22.5 22.5M26 12A10 10 0 0 1 26 26" />
    </>
  ),
  muted: (
    <>
      {speaker}
      <path d="M23.5 15.5L30.5 22.5M30.5 15.5L23.5 22.5" />
    </>
  ),
  "enter-picture-in-picture": (
    <>
      {screen}
      <rect x="19" y="19" width="9" height="6" fill="currentColor" />
    </>
  ),
  "exit-picture-in-picture": (
    <>
      {screen}
      <path d="M25 22L14 15M14 20V15H19" />
    </>
  ),
  "enter-window": (
    <>
      {screen}
      <path d="M15 14H11V18M23 24H27V20" />
    </>
  ),
  "exit-window": (
    <>
      {screen}
      <path d="M11 18H15V14M27 20H23V24" />
    </>
  ),
  refresh: arrowRound,
  more: <path d="M10 19H10.01M19 19H19.01M28 19H28.01" strokeWidth="4" />,
  retry: arrowRound,
  live: (
    <>
      <circle cx="19" cy="19" r="3.5" fill="currentColor" />
      <path d="M12.5 12.5A9 9 0 0 0 12.5 25.5M25.5 12.5A9 9 0 0 1 25.5 25.5" />
    </>
  ),
  "return-to-live": <path d="M10 11L19 19L10 27ZM27 11V27" />,
  error: (
    <>
      <circle cx="19" cy="19" r="12" />
      <path d="M19 12.5V20.5M19 25.5V25.51" />
    </>
  ),
} satisfies Record<string, ReactNode>;

/**
 * Works because `satisfies` checks the table without widening it. Declared as a `Record<string,
 * ReactNode>`, it would make this plain `string`.
 */
export type IconName = keyof typeof drawings;

interface IconProps {
  name: IconName;
  className?: string;
  color?: string;
}

/**
 * Hidden from screen readers, so the element around it has to bring the words.
 */
export function Icon({ name, className, color = "#fff" }: IconProps) {
  // Lines and filled shapes both take `currentColor` and so follow `color`. The round caps are
  // what makes dots of the lines only 0.01 long in `more` and `error`.
  return (
    <svg
      aria-hidden
      viewBox="0 0 38 38"
      width="38"
      height="38"
      className={className}
      style={{ color }}
      fill="none"
      stroke="currentColor"
      strokeWidth="2"
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {drawings[name]}
    </svg>
  );
}
