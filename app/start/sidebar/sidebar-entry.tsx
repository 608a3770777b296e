/*
 * Renders a sidebar button with an icon and a label, and passes other props on, so a menu trigger
 * can attach its handlers.
 */
import type { ComponentProps } from "react";
import { cn, type IconName, QIconComponent, SidebarMenuButton } from "#ui";

interface SidebarEntryProps extends ComponentProps<typeof SidebarMenuButton> {
  icon: IconName;
  label: string;
}

/** One row of the sidebar; also the trigger of a menu. */
export function SidebarEntry({ icon, label, isActive, ...rest }: SidebarEntryProps) {
  // The className follows the spread, or the caller's would replace "text-sm" instead of joining
  // it.
  return (
    <SidebarMenuButton
      type="button"
      size="medium"
      isActive={isActive}
      {...rest}
      className={cn("text-sm", rest.className)}
    >
      <QIconComponent name={icon} size={16} />
      <span className={cn(isActive && "font-bold")}>{label}</span>
    </SidebarMenuButton>
  );
}
