import "./theme.css";

export { Button, type ButtonProps, buttonVariants } from "./button.tsx";
export { cn } from "./cn.ts";
export { QIconComponent, type QIconComponentProps } from "./icons/icon.tsx";
export type { IconName } from "./icons/registry.ts";
