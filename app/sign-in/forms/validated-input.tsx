import {
  type ChangeEvent,
  type ClipboardEvent,
  type ComponentProps,
  type FocusEvent,
  useEffect,
  useEffectEvent,
  useState,
} from "react";
import { useTranslation } from "#i18n";
import { Button, cn, inputVariants, QIconComponent } from "#ui";

/** An empty text stands for the value that the page holds. */
export type Checked = ChangeEvent<HTMLInputElement> | FocusEvent<HTMLInputElement> | "";

interface ValidatedInputProps extends ComponentProps<"input"> {
  /** Masks the text until the eye is pressed, also in a field of the type "text". */
  showEyeIcon?: boolean;
  /** The page's test: whether the value is invalid. */
  checkInvalid?: (checked: Checked) => boolean;
  /** Each change to a number above 0 runs the test. */
  forceCheckInvalidFlag?: number;
}

export function ValidatedInput({
  type,
  showEyeIcon = false,
  checkInvalid = () => false,
  forceCheckInvalidFlag = -1,
  onChange,
  onBlur,
  className,
  ...rest
}: ValidatedInputProps) {
  const { t } = useTranslation();
  const [isShown, setShown] = useState(false);
  const hasEye = type === "password" || showEyeIcon;
  const isMasked = showEyeIcon && !isShown;

  const checkHeldValue = useEffectEvent(() => checkInvalid(""));
  useEffect(() => {
    if (forceCheckInvalidFlag > 0) checkHeldValue();
  }, [forceCheckInvalidFlag]);

  const keepSecret = (event: ClipboardEvent) => {
    if (isMasked) event.preventDefault();
  };

  return (
    <div className="relative">
      <input
        {...rest}
        type={type === "password" && isShown ? "text" : type}
        onChange={(event) => {
          onChange?.(event);
          if (event.target.value !== "") checkInvalid(event);
        }}
        onBlur={(event) => {
          onBlur?.(event);
          if (event.target.value.trim() !== "") checkInvalid(event);
        }}
        onCopy={keepSecret}
        onCut={keepSecret}
        className={cn(
          inputVariants(),
          "h-10",
          hasEye && "pr-10",
          isMasked && "[-webkit-text-security:disc]",
          className,
        )}
      />
      {hasEye && (
        <Button
          type="button"
          variant="icon"
          size="none"
          // Tab leads on to the next field, where the typing goes on.
          tabIndex={-1}
          aria-label={isShown ? t("Hide password") : t("Show password")}
          // The field keeps the focus, as leaving it would test a half-typed password.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => setShown(!isShown)}
          className="absolute top-1/2 right-1.5 size-7 -translate-y-1/2 text-foreground-tertiary"
        >
          <QIconComponent
            name={isShown ? "lumora_common_system_view_visible_show" : "common_system_hide"}
            size={18}
          />
        </Button>
      )}
    </div>
  );
}

/** Plain text that the widget masks: browsers fill in, and offer to keep, what is typed as "password". */
export const passwordFieldType: Pick<ValidatedInputProps, "type" | "showEyeIcon" | "spellCheck"> =
  CSS.supports("-webkit-text-security", "disc")
    ? { type: "text", showEyeIcon: true, spellCheck: false }
    : { type: "password" };
