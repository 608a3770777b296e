import { useEffect, useRef } from "react";
import { type SourceText, useTranslation } from "#i18n";
import { QIconComponent } from "#ui";

export interface PanelNotice {
  message: SourceText;
  type: "warning" | "success";
}

interface PanelToastProps {
  toast: PanelNotice;
  onClose: () => void;
  /** Milliseconds until it fades. */
  duration?: number;
}

/** A notice inside its panel. */
export function PanelToast({ toast, onClose, duration = 2000 }: PanelToastProps) {
  const { t } = useTranslation();
  const isSuccess = toast.type === "success";
  const box = useRef<HTMLDivElement>(null);
  // Another notice has its time from the beginning.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each notice
  useEffect(() => {
    for (const fading of box.current?.getAnimations() ?? []) fading.currentTime = 0;
  }, [toast]);
  return (
    <div
      ref={box}
      role="status"
      style={{ animationDelay: `${duration}ms` }}
      onAnimationEnd={onClose}
      className="fade-out-0 absolute top-2 left-1/2 z-10 flex -translate-x-1/2 animate-out items-center gap-2 whitespace-nowrap rounded-lg bg-neutral-4 fill-mode-both px-3 py-2 text-sm shadow-lg duration-300"
    >
      <QIconComponent
        name={isSuccess ? "lumora_common_system_tick" : "lumora_common_system_warning"}
        size={16}
        className={isSuccess ? "text-positive!" : "text-warning!"}
      />
      {t(toast.message)}
    </div>
  );
}
