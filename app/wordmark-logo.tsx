import type { ComponentProps } from "react";

interface WordmarkLogoProps extends ComponentProps<"svg"> {
  title?: string;
  titleId?: string;
}

/** The product's symbol and name. */
export function WordmarkLogo({ title, titleId, ...rest }: WordmarkLogoProps) {
  return (
    <svg
      xmlns="http://www.w3.org/2000/svg"
      width={99}
      height={29}
      viewBox="0 0 99 29"
      fill="none"
      role="img"
      aria-labelledby={titleId}
      {...rest}
    >
      {title && <title id={titleId}>{title}</title>}
    </svg>
  );
}
