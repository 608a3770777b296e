/*
 * Runs one required field through a refused and then an accepted submission, using the form parts
 * together with react-hook-form.
 */
import { useForm } from "react-hook-form";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Button } from "./button.tsx";
import { FormControl, FormField, FormLabel, FormMessage } from "./form.tsx";
import { Input } from "./input.tsx";
import { show } from "./testing/show.tsx";

function Question({ onSubmit }: { onSubmit: (answers: { name: string }) => void }) {
  const { control, handleSubmit } = useForm({ defaultValues: { name: "" } });
  // handleSubmit also passes the submit event. The arrow function drops it, so the spy sees the
  // answers as its only argument.
  return (
    <form onSubmit={handleSubmit((answers) => onSubmit(answers))}>
      <FormField
        control={control}
        name="name"
        rules={{ required: "Please enter a valid email address" }}
        render={({ field }) => (
          <>
            <FormLabel>Name</FormLabel>
            <FormControl>
              <Input {...field} />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <Button>Submit</Button>
    </form>
  );
}

// The name starts empty, so the first press breaks the `required` rule. The message must then be
// the field's accessible description, not just text nearby.
test("a field tells what is wrong with its value, by sight and by ear", async () => {
  const onSubmit = vi.fn();
  show(<Question onSubmit={onSubmit} />);
  const field = page.getByRole("textbox", { name: "Name" });
  await expect.element(field).not.toHaveAttribute("aria-invalid");
  await userEvent.click(page.getByRole("button"));
  await expect.element(field).toHaveAccessibleDescription("Please enter a valid email address");
  await expect.element(field).toHaveAttribute("aria-invalid", "true");
  await expect.element(field).toHaveFocus();
  expect(onSubmit).not.toHaveBeenCalled();

  // Nothing is clicked before typing: the keys reach the field only because the refused submission
  // focused it.
  await userEvent.keyboard("Ada{Enter}");
  // Validation is asynchronous, so the call has to be polled for.
  await expect.poll(() => onSubmit.mock.lastCall).toEqual([{ name: "Ada" }]);
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
});
