import "./theme.css";

export { Button, type ButtonProps, buttonVariants } from "./button.tsx";
export { Checkbox } from "./checkbox.tsx";
export { cn } from "./cn.ts";
export { Thumb } from "./frame-thumb.tsx";
export { QIconComponent, type QIconComponentProps } from "./icons/icon.tsx";
export type { IconName } from "./icons/registry.ts";
export { Input, type InputProps, inputVariants } from "./input.tsx";
export { InputWithButton, type InputWithButtonProps } from "./input-with-button.tsx";
export { InputWithIcon, type InputWithIconProps } from "./input-with-icon.tsx";
export { MultiSelect, type MultiSelectProps } from "./multi-select.tsx";
export type { MultiSelectOption } from "./multi-select-choice.ts";
export { Progress, type ProgressProps } from "./progress.tsx";
export {
  Select,
  SelectContent,
  SelectItem,
  SelectItemIconRight,
  SelectLabel,
  SelectSeparator,
  SelectTrigger,
  SelectValue,
} from "./select.tsx";
export { Skeleton, type SkeletonProps } from "./skeleton.tsx";
export {
  Slider,
  type SliderProps,
  SliderRange,
  SliderRoot,
  SliderThumb,
  SliderTrack,
} from "./slider.tsx";
export type { SliderMark } from "./slider-marks.ts";
export { Textarea, type TextareaProps } from "./textarea.tsx";
