/*
 * Shows each icon of the generated record at its default size, at 16 and at 12, above its name
 * without the common prefix. An icon added to the record appears here by itself.
 */
import { QIconComponent } from "../../icon.tsx";
import artwork from "../../icons/artwork.generated.json";

// The keys of an imported record are known to the compiler, those that Object.keys answers aren't.
const isIconName = (name: string): name is keyof typeof artwork => name in artwork;
/**
 * The filter drops nothing, as each key is in the record; it only narrows string to the icon names
 * that QIconComponent takes.
 */
const names = Object.keys(artwork).filter(isIconName);

export function Icons() {
  return (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(9rem,1fr))] gap-2">
      {names.map((name) => (
        <div key={name} className="flex flex-col items-center gap-2 rounded-md bg-neutral-1 p-3">
          <span className="flex items-end gap-3">
            <QIconComponent name={name} />
            <QIconComponent name={name} size={16} />
            <QIconComponent name={name} size={12} />
          </span>
          <span className="break-all text-center text-foreground-tertiary text-xs">
            {name.replace("lumora_common_", "")}
          </span>
        </div>
      ))}
    </div>
  );
}
