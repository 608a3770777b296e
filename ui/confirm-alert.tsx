/*
 * Draws an alert from a title, a description and two answers, coloured by its level. The open prop
 * goes straight to the dialog without a change handler, so a press only calls onCancel or
 * onContinue, and the alert stays until the owner passes open as false. The cross and the cancel
 * button share onCancel.
 */
import type { ReactNode } from "react";
import { useTranslation } from "#i18n";
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
  AlertDialogTrigger,
} from "./alert-dialog.tsx";
import { closeControlLook } from "./dialog.tsx";
import { QIconComponent } from "./icon.tsx";

/**
 * as const keeps the action names literal, so they fit the button's variant prop instead of
 * widening to string. The trailing ! makes the icon's colour win over other colour classes.
 */
const levels = {
  fatal: { icon: "text-negative!", action: "destructive" },
  info: { icon: "text-brand!", action: "primary" },
  warn: { icon: "text-warning!", action: "default" },
} as const;

/**
 * Both callbacks are optional, and a press without one does nothing.
 */
type ConfirmAlertProps = {
  open: boolean;
  type?: keyof typeof levels;
  title?: ReactNode;
  desc?: ReactNode;
  okText?: string;
  cancelText?: string;
  onContinue?: () => void;
  onCancel?: () => void;
  /** Drawn in place; gets the focus back when the alert closes. */
  children?: ReactNode;
};

/** Asks before something is done. Only its owner opens and closes it. */
export function ConfirmAlert({
  open,
  type = "fatal",
  title,
  desc,
  okText,
  cancelText,
  onContinue,
  onCancel,
  children,
}: ConfirmAlertProps) {
  const { t } = useTranslation();
  // With no type given this is fatal: a warning icon in the negative colour and a destructive
  // button. The button texts below fall back to the translated words when left out or empty.
  const level = levels[type];
  return (
    <AlertDialog open={open}>
      {children && <AlertDialogTrigger asChild>{children}</AlertDialogTrigger>}
      <AlertDialogContent className="w-1/4 min-w-75">
        <AlertDialogHeader>
          <div className="flex items-start gap-2 pr-8">
            <QIconComponent name="lumora_common_system_warning" className={level.icon} />
            <AlertDialogTitle>{title}</AlertDialogTitle>
          </div>
          <button type="button" className={closeControlLook} onClick={() => onCancel?.()}>
            <QIconComponent name="lumora_common_system_close" size={24} />
            <span className="sr-only">{t("Close")}</span>
          </button>
          <AlertDialogDescription>{desc}</AlertDialogDescription>
        </AlertDialogHeader>
        <AlertDialogFooter>
          <AlertDialogCancel size="lg" onClick={() => onCancel?.()}>
            {cancelText || t("Cancel")}
          </AlertDialogCancel>
          <AlertDialogAction size="lg" variant={level.action} onClick={() => onContinue?.()}>
            {okText || t("Continue")}
          </AlertDialogAction>
        </AlertDialogFooter>
      </AlertDialogContent>
    </AlertDialog>
  );
}
