import type { ReactNode } from "react";
import { device } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import {
  Dialog,
  DialogContent,
  DialogTitle,
  DialogTrigger,
  QIconComponent,
  SimpleTooltip,
} from "#ui";

/** Keys of one group stand side by side, groups are alternatives. */
type KeyGroups = ReactNode[][];

const deleteKey = <QIconComponent key="delete" name="lumora_common_system_delete02" size={16} />;

/** In reading order of two columns. */
const shortcuts: { label: SourceText; keys: KeyGroups; mac?: KeyGroups }[] = [
  { label: "Skip 1 frame back", keys: [["←"]] },
  { label: "Undo", keys: [["Ctrl Z"]], mac: [["⌘ Z"]] },
  { label: "Skip 1 frame forward", keys: [["→"]] },
  { label: "Redo", keys: [["Ctrl Shift Z"]], mac: [["⌘ ⇧ Z"]] },
  { label: "Timeline zoom", keys: [["+"], ["-"]], mac: [["+", "-"]] },
  { label: "Go to timeline start", keys: [["Home", "fn ←"]] },
  { label: "Timeline fit", keys: [["Shift Z"]], mac: [["⇧ Z"]] },
  { label: "Go to timeline end", keys: [["End", "fn →"]] },
  { label: "Split", keys: [["S"]] },
  { label: "Play/Pause", keys: [["Space"]] },
  { label: "Delete", keys: [[deleteKey]] },
];

/** Lists the keys of the editor. The child opens it. */
export function ShortcutDialog({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const isMac = device.isMac();
  return (
    <Dialog>
      <SimpleTooltip content={t("ShortCut")} side="right">
        <DialogTrigger asChild>{children}</DialogTrigger>
      </SimpleTooltip>
      <DialogContent className="max-w-[56rem]" aria-describedby={undefined}>
        <DialogTitle>{t("Keyboard shortcut")}</DialogTitle>
        <dl className="relative grid gap-x-12 gap-y-4 py-2 md:grid-cols-2 md:before:absolute md:before:inset-y-2 md:before:left-1/2 md:before:w-px md:before:bg-border">
          {shortcuts.map(({ label, keys, mac = keys }) => (
            <div key={label} className="flex items-center">
              <dt className="w-60 shrink-0 text-foreground-secondary text-sm">{t(label)}</dt>
              <dd className="flex items-center gap-2">
                {(isMac ? mac : keys).map((group, index) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: the groups never change
                  <KeyGroup key={index} keys={group} isAlternative={index > 0} />
                ))}
              </dd>
            </div>
          ))}
        </dl>
      </DialogContent>
    </Dialog>
  );
}

function KeyGroup({ keys, isAlternative }: { keys: ReactNode[]; isAlternative: boolean }) {
  return (
    <>
      {isAlternative && "/"}
      {keys.map((key, index) => (
        <kbd
          // biome-ignore lint/suspicious/noArrayIndexKey: the keys never change
          key={index}
          className="flex h-7 min-w-7 items-center justify-center whitespace-nowrap rounded-md border bg-neutral-3 px-2 font-sans text-sm"
        >
          {key}
        </kbd>
      ))}
    </>
  );
}
