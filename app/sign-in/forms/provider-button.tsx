import { Button, type ButtonProps, cn } from "#ui";

/** Leads to a sign-in without a password. */
export function ProviderButton({ className, ...rest }: ButtonProps) {
  return (
    <Button
      type="button"
      variant="outline"
      className={cn(
        "h-10 w-full border-input bg-transparent shadow-none hover:bg-hover",
        className,
      )}
      {...rest}
    />
  );
}
