/*
 * Shows the looks of Button in three blocks: each listed variant in four states, the sizes with
 * their names as text, and the square buttons that hold just an icon. The lists above the
 * component drive the markup, so a new look needs only an entry there.
 */
import { Fragment } from "react";
import { Button, type ButtonLook } from "../../button.tsx";
import { QIconComponent } from "../../icon.tsx";

/**
 * The type refuses a name that Button doesn't accept, but a variant left out of the list raises no
 * error.
 */
const variants: NonNullable<ButtonLook["variant"]>[] = [
  "default",
  "primary",
  "destructive",
  "brand",
  "gradient",
  "secondary",
  "outline",
  "hollow",
  "normal",
  "ghost",
  "toggle",
  "link",
];
const sizes: NonNullable<ButtonLook["size"]>[] = ["sm", "icon-text", "text", "default", "lg"];
/**
 * Pairs of variant and size. Without "as const" both would widen to string and no longer fit the
 * props of Button.
 */
const squares = [
  ["icon", "icon"],
  ["icon", "chevron"],
  ["close", "close"],
  ["rounded", "rounded"],
  ["ghost", "icon"],
] as const;

export function Buttons() {
  // Each variant fills one row of five cells, its name and four buttons, so a further state needs
  // a further column in the grid. The squares make 5 × 3 = 15 buttons; the name of the state's
  // prop ends the key, as in "close close loading", and keeps the three of a pair apart.
  return (
    <div className="flex flex-col gap-6">
      <div className="grid w-fit grid-cols-[6rem_repeat(4,auto)] items-center justify-items-start gap-x-6 gap-y-3">
        {variants.map((variant) => (
          <Fragment key={variant}>
            <span className="text-foreground-tertiary text-xs">{variant}</span>
            <Button variant={variant}>Export</Button>
            <Button variant={variant}>
              <QIconComponent name="lumora_common_system_download" size={16} />
              Download
            </Button>
            <Button variant={variant} disabled>
              Disabled
            </Button>
            <Button variant={variant} loading>
              Loading
            </Button>
          </Fragment>
        ))}
      </div>
      <div className="flex items-center gap-3">
        {sizes.map((size) => (
          <Button key={size} size={size}>
            {size}
          </Button>
        ))}
      </div>
      <div className="flex items-center gap-3">
        {squares.map(([variant, size]) =>
          [{}, { disabled: true }, { loading: true }].map((state) => (
            <Button
              key={`${variant} ${size} ${Object.keys(state)}`}
              variant={variant}
              size={size}
              aria-label="Close"
              {...state}
            >
              <QIconComponent name="lumora_common_system_close" size={16} />
            </Button>
          )),
        )}
      </div>
    </div>
  );
}
