import { type ComponentProps, useId } from "react";

interface WordmarkLogoProps extends ComponentProps<"svg"> {
  title?: string;
  titleId?: string;
}

/** The product's symbol and name, for a dark ground. */
export function WordmarkLogo({ title, titleId, ...rest }: WordmarkLogoProps) {
  const id = useId();
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: beside the name in plain text it is decoration
    <svg
      width={99}
      height={29}
      viewBox="0 0 99 29"
      fill="none"
      role={title ? "img" : undefined}
      aria-labelledby={titleId}
      {...rest}
    >
      {title && <title id={titleId}>{title}</title>}
      <path
        fill={`url(#${id}symbol)`}
        d="M0 3h5.4v17.6h6.1v5.4h-11.5zM10.3 5.4l10.3 6.7l-10.3 6.6z"
      />
      <path
        fill={`url(#${id}name)`}
        fillRule="evenodd"
        d="M27.4 6.4h2.5v13.1h5.3v2.5h-7.8zM37.1 11.2h2.5v6.15a2.15 2.15 0 0 0 4.3 0v-6.15h2.5v6.15a4.65 4.65 0 0 1 -9.3 0zM48.3 22v-6.15a4.65 4.65 0 0 1 8.05 -3.17a4.65 4.65 0 0 1 8.05 3.17v6.15h-2.5v-6.15a2.15 2.15 0 0 0 -4.3 0v6.15h-2.5v-6.15a2.15 2.15 0 0 0 -4.3 0v6.15zM66.1 16.6a5.4 5.4 0 0 1 10.8 0a5.4 5.4 0 0 1 -10.8 0zm2.5 0a2.9 2.9 0 0 0 5.8 0a2.9 2.9 0 0 0 -5.8 0zM78.8 22v-6.15a4.65 4.65 0 0 1 4.65 -4.65h.9v2.5h-.9a2.15 2.15 0 0 0 -2.15 2.15v6.15zM96.15 11.2v10.8h-2.5v-.84a5.4 5.4 0 1 1 0 -9.11v-.84zM87.85 16.6a2.9 2.9 0 0 0 5.8 0a2.9 2.9 0 0 0 -5.8 0z"
      />
      <defs>
        <linearGradient id={`${id}symbol`} x2="21" gradientUnits="userSpaceOnUse">
          <stop stopColor="#fff" />
          <stop offset=".45" stopColor="#d5d8e0" />
          <stop offset="1" stopColor="#2a3350" />
        </linearGradient>
        <linearGradient id={`${id}name`} x1="27" x2="97" gradientUnits="userSpaceOnUse">
          <stop stopColor="#fff" />
          <stop offset="1" stopColor="#c9d4ea" />
        </linearGradient>
      </defs>
    </svg>
  );
}
