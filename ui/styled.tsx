import type { ComponentProps, ComponentType, ElementType } from "react";
import { cn } from "./cn.ts";

/** An element with a look of its own. Classes that it is given where it is used go over those. */
export function styled<Element extends ElementType>(
  element: Element,
  ...look: string[]
): ComponentType<ComponentProps<Element>>;
export function styled(Element: ElementType, ...look: string[]) {
  return ({ className, ...props }: { className?: string }) => (
    <Element className={cn(look, className)} {...props} />
  );
}
