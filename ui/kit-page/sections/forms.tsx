/*
 * Shows a text field, a single select and a multiple select tied to one react-hook-form form. Each
 * FormField hands its field's value and handlers to the widget, and pressing the button runs the
 * rules over all three. The submit handler does nothing, so the messages of failed rules are what
 * there is to see.
 */
import { useForm } from "react-hook-form";
import { Button } from "../../button.tsx";
import { FormControl, FormField, FormLabel, FormMessage } from "../../form.tsx";
import { Input } from "../../input.tsx";
import { MultiSelect } from "../../multi-select.tsx";
import { SimpleSelect } from "../../select.tsx";

const subjects = ["Harbour", "Market", "Night train"];
/**
 * One rule serves all three fields: react-hook-form counts both "" and an empty array as missing.
 */
const rules = { required: "Please select at least one option." };

export function Forms() {
  // Every field starts with a defined but empty value, so an untouched form fails on all three.
  // The cast is needed because a bare [] tells the compiler nothing about its items.
  const { control, handleSubmit } = useForm({
    defaultValues: { title: "", subject: "", places: [] as string[] },
  });
  // SimpleSelect reports through onValueChange, so onChange is taken out of the field and passed
  // under that name; the other two take the field as it is.
  return (
    <form
      className="grid grid-cols-3 items-start gap-x-8 gap-y-5"
      onSubmit={handleSubmit(() => {})}
    >
      <FormField
        control={control}
        name="title"
        rules={rules}
        render={({ field }) => (
          <>
            <FormLabel>A text</FormLabel>
            <FormControl>
              <Input {...field} />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <FormField
        control={control}
        name="subject"
        rules={rules}
        render={({ field: { onChange, ...field } }) => (
          <>
            <FormLabel>One of several</FormLabel>
            <FormControl>
              <SimpleSelect
                {...field}
                onValueChange={onChange}
                options={subjects.map((value) => ({ value }))}
                placeholder="Choose one"
              />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <FormField
        control={control}
        name="places"
        rules={rules}
        render={({ field }) => (
          <>
            <FormLabel>Some of several</FormLabel>
            <FormControl>
              <MultiSelect
                {...field}
                options={subjects.map((subject) => ({ label: subject, value: subject }))}
                placeholder="Choose multiple"
              />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <Button className="justify-self-start">Check</Button>
    </form>
  );
}
