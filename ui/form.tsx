import { Slot } from "radix-ui";
import { type ComponentProps, createContext, use, useId } from "react";
import {
  Controller,
  type ControllerProps,
  type FieldPath,
  type FieldValues,
} from "react-hook-form";
import { useTranslation } from "#i18n";
import { cn } from "./cn.ts";

interface FieldParts {
  controlId: string;
  messageId: string;
  /** Why the value is refused, as an English text of the catalogue. */
  error: string | undefined;
  isInvalid: boolean;
}

const FieldContext = createContext<FieldParts | undefined>(undefined);

function useField(): FieldParts {
  const field = use(FieldContext);
  if (!field) throw new Error("The part of a form field stands outside of FormField.");
  return field;
}

type FormFieldProps<
  Values extends FieldValues,
  Name extends FieldPath<Values>,
  Submitted,
> = ControllerProps<Values, Name, Submitted> & { className?: string };

/** One value of a form: a label, a control and a message, which know of each other. */
export function FormField<
  Values extends FieldValues,
  Name extends FieldPath<Values>,
  Submitted = Values,
>({ className, render, ...rest }: FormFieldProps<Values, Name, Submitted>) {
  const id = useId();
  return (
    <Controller
      {...rest}
      render={(state) => {
        const { error, invalid: isInvalid } = state.fieldState;
        const parts = {
          controlId: `${id}control`,
          messageId: `${id}message`,
          error: error?.message,
          isInvalid,
        };
        return (
          <FieldContext value={parts}>
            <div className={cn("flex flex-col gap-2", className)}>{render(state)}</div>
          </FieldContext>
        );
      }}
    />
  );
}

export function FormLabel({ className, ...rest }: ComponentProps<"label">) {
  const { controlId } = useField();
  // biome-ignore lint/a11y/noLabelWithoutControl: its control is the one of the same field
  return <label {...rest} htmlFor={controlId} className={cn("text-sm", className)} />;
}

/** Makes its child the field's control. */
export function FormControl(props: ComponentProps<typeof Slot.Root>) {
  const { controlId, messageId, isInvalid } = useField();
  return (
    <Slot.Root
      {...props}
      id={controlId}
      aria-invalid={isInvalid || undefined}
      aria-describedby={isInvalid ? messageId : undefined}
    />
  );
}

/** Says why the value is refused, and nothing otherwise. */
export function FormMessage({ className, ...rest }: ComponentProps<"p">) {
  const { t } = useTranslation();
  const { messageId, error } = useField();
  if (!error) return null;
  return (
    <p {...rest} id={messageId} role="alert" className={cn("text-negative text-sm", className)}>
      {t.global.getText(error)}
    </p>
  );
}
