import "./theme.css";

export * from "./alert-dialog.tsx";
export { Button, type ButtonProps } from "./button.tsx";
export * from "./carousel.tsx";
export { Checkbox } from "./checkbox.tsx";
export { cn } from "./cn.ts";
export { ConfirmAlert } from "./confirm-alert.tsx";
export {
  Dialog,
  DialogClose,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  DialogTrigger,
} from "./dialog.tsx";
export * from "./dropdown-menu.tsx";
export { useFollowedValue } from "./followed-value.ts";
export { FormControl, FormField, FormLabel, FormMessage } from "./form.tsx";
export { Thumb } from "./frame-thumb.tsx";
export { QIconComponent } from "./icon.tsx";
export type { IconName } from "./icons/registry.ts";
export { Input, type InputProps, inputVariants } from "./input.tsx";
export { InputWithButton } from "./input-with-button.tsx";
export { InputWithIcon } from "./input-with-icon.tsx";
export { MultiSelect } from "./multi-select.tsx";
export { default as BLACK_BG } from "./pictures/black.svg";
export { default as BrandBackground } from "./pictures/brand-background.svg";
export * from "./popover.tsx";
export { Progress } from "./progress.tsx";
export { ScrollArea, ScrollBar } from "./scroll-area.tsx";
export { ScrollFilter } from "./scroll-filter.tsx";
export {
  Select,
  SelectContent,
  SelectItem,
  SelectItemIconRight,
  SelectLabel,
  SelectSeparator,
  SelectTrigger,
  SelectValue,
  SimpleSelect,
} from "./select.tsx";
export { Sheet, SheetContent, SheetTrigger } from "./sheet.tsx";
export {
  SidebarContent,
  SidebarFooter,
  SidebarGroup,
  SidebarGroupAction,
  SidebarGroupContent,
  SidebarGroupLabel,
  SidebarHeader,
  SidebarInput,
  SidebarSeparator,
} from "./sidebar/blocks.tsx";
export * from "./sidebar/menu.tsx";
export { Sidebar, SidebarInset, SidebarRail, SidebarTrigger } from "./sidebar/sidebar.tsx";
export { SidebarProvider, useSidebar } from "./sidebar/state.tsx";
export { Skeleton } from "./skeleton.tsx";
export * from "./slider.tsx";
export { styled } from "./styled.tsx";
export { Switch } from "./switch.tsx";
export { Tabs, TabsContent, TabsList, TabsTrigger } from "./tabs.tsx";
export { Textarea } from "./textarea.tsx";
export { Toggle } from "./toggle.tsx";
export { ToggleGroup, ToggleGroupItem } from "./toggle-group.tsx";
export { ToolButton } from "./tool-button.tsx";
export { SimpleTooltip, Tooltip, TooltipContent, TooltipTrigger } from "./tooltip.tsx";
export { type UserGuideHandle, UserGuideTooltip } from "./user-guide.tsx";
export {
  setGuideFlags,
  userGuideManager,
} from "./user-guide-manager.ts";
