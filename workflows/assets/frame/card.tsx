import { styled } from "#ui";

/** The containers of a card. They add their look to the given class names. */
export const Card = styled("div", "rounded-xl border bg-card text-card-foreground shadow-sm");
export const CardHeader = styled("div", "flex flex-col gap-1.5 p-6");
export const CardTitle = styled("div", "font-semibold leading-none tracking-tight");
export const CardDescription = styled("div", "text-muted-foreground text-sm");
export const CardContent = styled("div", "p-6 pt-0");
export const CardFooter = styled("div", "flex items-center p-6 pt-0");
