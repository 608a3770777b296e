/**
 * Shows the theme's colours as swatches, then each text colour on four surfaces, then the text
 * sizes in pixels. The swatches read CSS variables in an inline style, so they follow the theme
 * without a render. The neutral steps count from 0 to 11 and give --neutral-1 to --neutral-12.
 */
const surfaces = [
  "--background",
  ...Array.from({ length: 12 }, (_, step) => `--neutral-${step + 1}`),
  "--brand",
  "--brand-hover",
  "--brand-active",
  "--brand-subtle",
  "--negative-fill",
  "--theme-orange",
  "--theme-purple",
];
/**
 * Written out in full, since Tailwind finds its classes by searching the source for whole names.
 * The label drops the first five characters: "text-brand" shows as "brand".
 */
const texts = [
  "text-foreground",
  "text-foreground-secondary",
  "text-foreground-tertiary",
  "text-foreground-disabled",
  "text-brand",
  "text-negative",
  "text-positive",
  "text-warning",
];

export function Colours() {
  return (
    <div className="flex flex-col gap-4">
      <div className="flex flex-wrap gap-2">
        {surfaces.map((role) => (
          <div key={role} className="w-20 text-foreground-tertiary text-xs">
            <div className="h-10 rounded-md border" style={{ background: `var(${role})` }} />
            {role.slice(2)}
          </div>
        ))}
      </div>
      {["bg-background", "bg-neutral-1", "bg-neutral-2", "bg-neutral-3"].map((surface) => (
        <div key={surface} className={`flex flex-wrap gap-4 rounded-md p-3 text-sm ${surface}`}>
          {texts.map((text) => (
            <span key={text} className={text}>
              {text.slice(5)} 文字
            </span>
          ))}
        </div>
      ))}
      <div className="flex items-baseline gap-4">
        <span className="text-xs">12</span>
        <span className="text-sm">14</span>
        <span className="text-base">16</span>
        <span className="text-lg">18</span>
        <span className="text-xl">20</span>
        <span className="text-2xl">24</span>
      </div>
    </div>
  );
}
