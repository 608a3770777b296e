import type { ComponentProps, KeyboardEvent } from "react";

/** The look of the button that sends a form. */
export const REGISTER_BTN_THEME = "h-10 w-full font-medium";

interface SignInFormProps extends Omit<ComponentProps<"form">, "onSubmit"> {
  submit: () => void;
}

/** Enter in a field calls `submit` also while the button is disabled, so that it can say why. */
export function SignInForm({ submit, ...rest }: SignInFormProps) {
  const submitByEnter = (event: KeyboardEvent) => {
    const isTyping = event.target instanceof HTMLInputElement && !event.nativeEvent.isComposing;
    if (event.key !== "Enter" || !isTyping) return;
    event.preventDefault();
    submit();
  };
  return (
    <form
      {...rest}
      noValidate
      onKeyDown={submitByEnter}
      onSubmit={(event) => {
        event.preventDefault();
        submit();
      }}
    />
  );
}

/** The look of a link within a text. */
export const textLink =
  "whitespace-nowrap rounded-xs text-brand underline decoration-brand/40 underline-offset-3 hover:decoration-brand";
