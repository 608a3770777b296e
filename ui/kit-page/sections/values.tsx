/*
 * Shows selects, a multi-select, sliders, progress bars and skeletons in one two-column grid.
 * Values keeps the state of the controlled ones: the chosen words, the offered words, whether
 * their list is open, and one slider position. The remaining values are constants in the markup or
 * are left to the component, as with defaultValue. The tables before the component feed the
 * multi-select, the slider marks and the slider variants.
 */
import { useState } from "react";
import { cn } from "../../cn.ts";
import { Thumb } from "../../frame-thumb.tsx";
import { MultiSelect } from "../../multi-select.tsx";
import { Progress } from "../../progress.tsx";
import {
  Select,
  SelectContent,
  SelectItem,
  SelectItemIconRight,
  SelectLabel,
  SelectSeparator,
  SelectTrigger,
  SelectValue,
} from "../../select.tsx";
import { Skeleton } from "../../skeleton.tsx";
import { Slider } from "../../slider.tsx";

/**
 * Label and value are the same word, so the suffix in the list, which is given the value, counts
 * the characters shown: (2) for um, (8) for "you know".
 */
const fillerWords = ["um", "uh", "like", "you know", "so", "well"].map((word) => ({
  label: word,
  value: word,
}));
const marks = [
  { value: 0, label: "Low" },
  { value: 50, label: "Medium" },
  { value: 100, label: "High" },
];
/**
 * `as const` keeps the literal names as types; without it the array would be string[] and each
 * variant a mere string.
 */
const sliders = ["default", "orange", "purple", "preview", "gray", "brand"] as const;

export function Values() {
  // Only values are held here; the labels come from the options. A chosen word whose option is
  // deleted stays in this array, shows no label, and falls out with the next press on a row, as
  // toggleChoice drops values without an option.
  const [words, setWords] = useState(["um", "like"]);
  // In state because the list itself changes: adding appends to a copy, deleting filters by value.
  // Both make new arrays, which React needs to notice the change.
  const [options, setOptions] = useState(fillerWords);
  const [isOpen, setOpen] = useState(false);
  // One position for all six sliders with marks, so dragging one moves the others. It is an array
  // with a single number, and 50 falls on the Medium mark.
  const [strength, setStrength] = useState([50]);
  // The last progress bar gets no value, which Progress turns into 0 and an empty track.
  return (
    <div className="grid grid-cols-2 items-start gap-x-8 gap-y-6">
      <Select defaultValue="zh">
        <SelectTrigger aria-label="Language">
          <SelectValue />
        </SelectTrigger>
        <SelectContent>
          <SelectLabel>Spoken language</SelectLabel>
          <SelectItem value="en">English</SelectItem>
          <SelectItem value="zh">中文</SelectItem>
          <SelectSeparator />
          <SelectItemIconRight value="pt" desc="Beta">
            Português
          </SelectItemIconRight>
          <SelectItem value="de" disabled>
            Deutsch
          </SelectItem>
        </SelectContent>
      </Select>
      <MultiSelect
        options={options}
        value={words}
        onChange={setWords}
        open={isOpen}
        onOpenChange={setOpen}
        allowAdd
        onAddOption={(word) => setOptions([...options, { label: word, value: word }])}
        allowDelete
        onDeleteOption={(word) => setOptions(options.filter((option) => option.value !== word))}
        allowSelectAll
        itemsSuffix={(word) => <span className="text-foreground-tertiary">({word.length})</span>}
        empty="No filler words"
        placeholder="Choose words"
      />
      <Select>
        <SelectTrigger aria-label="Speaker">
          <SelectValue placeholder="Choose one" />
        </SelectTrigger>
        <SelectContent>
          {Array.from({ length: 30 }, (_, index) => `Speaker ${index + 1}`).map((speaker) => (
            <SelectItem key={speaker} value={speaker}>
              {speaker}
            </SelectItem>
          ))}
        </SelectContent>
      </Select>
      <Select disabled>
        <SelectTrigger aria-label="Disabled">
          <SelectValue placeholder="Disabled" />
        </SelectTrigger>
      </Select>
      {sliders.map((variant) => (
        <div
          key={variant}
          // "preview" lies over a video in either theme.
          className={cn(
            "flex flex-col gap-4 rounded-lg p-4",
            variant === "preview" ? "dark bg-black" : "bg-neutral-1",
          )}
        >
          <span className="text-foreground-tertiary text-xs">{variant}</span>
          <Slider variant={variant} value={[30]} aria-label={variant} />
          <Slider
            variant={variant}
            marks={marks}
            value={strength}
            onValueChange={setStrength}
            aria-label={`${variant} with marks`}
          />
        </div>
      ))}
      {["light", "dark"].map((theme) => (
        <Slider key={theme} value={[40]} customThumb={<Thumb theme={theme} />} aria-label={theme} />
      ))}
      <Slider value={[40]} disabled aria-label="Disabled" />
      <div className="h-24">
        <Slider orientation="vertical" value={[40]} aria-label="Volume" />
      </div>
      <div className="flex flex-col gap-4">
        {(["default", "neutral", "process"] as const).map((variant) => (
          <Progress key={variant} variant={variant} value={65} aria-label={variant} />
        ))}
        <Progress aria-label="Nothing done" />
      </div>
      <div className="flex gap-4">
        <Skeleton className="h-20 w-32" />
        <Skeleton variant="image" height={80} width={128}>
          <img src="data:," alt="" />
        </Skeleton>
      </div>
    </div>
  );
}
