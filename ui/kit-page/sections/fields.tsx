/*
 * Shows the text fields and checkboxes in their various states. Most stand alone with a fixed
 * value or none; three hand their text to state held here, to show how a caller works with them.
 */
import { useState } from "react";
import { Checkbox } from "../../checkbox.tsx";
import { QIconComponent } from "../../icon.tsx";
import { Input } from "../../input.tsx";
import { InputWithButton } from "../../input-with-button.tsx";
import { InputWithIcon } from "../../input-with-icon.tsx";
import { Textarea } from "../../textarea.tsx";

/**
 * Twelve lines are more than the h-24 text area can hold, so there is something to scroll.
 */
const longText = Array.from({ length: 12 }, (_, line) => `Line ${line + 1} of the script`).join(
  "\n",
);

export function Fields() {
  // Held here because the end icon of InputWithIcon goes by this value: clearing the field sets it
  // to "" and disables that icon.
  const [search, setSearch] = useState("harbour");
  // A string, since the field reports what was typed. Typing 140 stores "140"; on leaving, Input
  // reads it back from value, brings it down to the max of 100 and reports again, which stores
  // "100". An emptied field is no number and stays "".
  const [opacity, setOpacity] = useState("80");
  // Grows by a new array for each word, as React would skip the render for the same one. Empty
  // text never gets here, because InputWithButton holds it back, but a word may occur twice.
  const [words, setWords] = useState<string[]>([]);
  // The quoted sample stands in braces because JSX doesn't turn \n into a line break within a
  // plain attribute. The two rows of checkboxes may repeat their keys, since each map makes a list
  // of its own.
  return (
    <div className="grid grid-cols-2 gap-x-8 gap-y-5">
      <Input placeholder="Project name" />
      <Input value="Harbour at dawn" maxLength={30} showCount />
      <Input value="Disabled" disabled />
      <Input value="not an address" aria-invalid />
      <Input size="lg" placeholder="Large field" />
      <Input variant="quiet" placeholder="Quiet field" />
      <Input
        type="number"
        min={0}
        max={100}
        value={opacity}
        onChange={(event) => setOpacity(event.target.value)}
        aria-label="Opacity"
      >
        <span className="absolute top-1/2 right-3 -translate-y-1/2 text-foreground-tertiary text-sm">
          %
        </span>
      </Input>
      <InputWithIcon
        startIcon={<QIconComponent name="lumora_common_system_link" size={14} />}
        endIcon={
          <>
            <QIconComponent name="lumora_common_system_search_find" size={14} />
            <span className="sr-only">Search</span>
          </>
        }
        allowClear
        value={search}
        onChange={(event) => setSearch(event.target.value)}
      />
      <InputWithIcon allowClear placeholder="Search" />
      <div>
        <InputWithButton
          variant="add"
          placeholder="Add a word"
          onClick={(word) => setWords([...words, word])}
        />
        <p className="text-foreground-tertiary text-xs">{words.join(", ")}</p>
      </div>
      <Textarea
        className="h-24"
        highlightDoubleQuoted
        value={
          'A calm voice says "Good morning" while “the harbour” wakes up.\nA lone " stays plain.'
        }
      />
      <Textarea className="h-24" useScrollMask value={longText} />
      <Textarea placeholder="Describe your video" maxLength={200} showCount className="h-20" />
      <Textarea value="Disabled" disabled className="h-20" />
      <div className="flex items-center gap-4">
        {([false, true, "indeterminate"] as const).map((checked) => (
          <Checkbox key={String(checked)} checked={checked} aria-label={String(checked)} />
        ))}
        {([false, true, "indeterminate"] as const).map((checked) => (
          <Checkbox key={String(checked)} checked={checked} disabled aria-label="Disabled" />
        ))}
        <Checkbox defaultChecked aria-label="Free" />
      </div>
    </div>
  );
}
