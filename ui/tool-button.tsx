import type { ReactNode } from "react";
import { Button, type ButtonProps } from "./button.tsx";
import { QIconComponent } from "./icon.tsx";
import type { IconName } from "./icons/registry.ts";
import { SimpleTooltip } from "./tooltip.tsx";

interface ToolButtonProps extends ButtonProps {
  label: string;
  icon: IconName;
  iconSize?: number;
  /** In place of the label, where it says more. */
  tip?: ReactNode;
  side?: "top" | "right";
}

/** A button with an icon alone; its tooltip says what it does. */
export function ToolButton({
  label,
  icon,
  iconSize = 16,
  tip = label,
  side,
  ...button
}: ToolButtonProps) {
  return (
    <SimpleTooltip content={tip} side={side}>
      <Button type="button" variant="icon" size="icon" aria-label={label} {...button}>
        <QIconComponent name={icon} size={iconSize} />
      </Button>
    </SimpleTooltip>
  );
}
