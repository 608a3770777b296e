/*
 * Shows a filter row that scrolls sideways, a list too long for its frame, and a scroll area with
 * a short centred text. The row and the list share the same scenes.
 */
import { ScrollArea } from "../../scroll-area.tsx";
import { ScrollFilter } from "../../scroll-filter.tsx";

/**
 * Split at spaces, so a label can be one word only. "Street" gets the value "street", which
 * defaultActive below must match.
 */
const scenes =
  "Beach Forest Mountains Kitchen Studio Street Office Garden Desert Library Stage Harbour"
    .split(" ")
    .map((label) => ({ value: label.toLowerCase(), label }));

export function Scrolling() {
  return (
    <div className="flex flex-col gap-6">
      <div className="max-w-xl">
        <ScrollFilter options={scenes} defaultActive="street" prevPage nextPage shortcut />
      </div>
      <div className="flex gap-6">
        <ScrollArea showGradientMask className="h-40 w-64 rounded-lg border">
          <ul className="p-3 text-sm leading-7">
            {scenes.map(({ value, label }) => (
              <li key={value}>{label}</li>
            ))}
          </ul>
        </ScrollArea>
        <ScrollArea align="center" className="h-40 w-64 rounded-lg border text-sm">
          Nothing here yet
        </ScrollArea>
      </div>
    </div>
  );
}
