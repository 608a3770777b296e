import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { ScriptStyle } from "#app/contract";
import { show } from "#ui/testing";
import { ScriptStylePicker } from "./script-style-picker.tsx";

test("a slow answer about one style leaves alone what the user does with the next", async () => {
  const styles: ScriptStyle[] = ["Calm", "Loud"].map((title) => ({
    id: title,
    title,
    custom_content: `${title} words`,
  }));
  /** Of each change that the service was asked for. */
  const answers: (() => void)[] = [];
  let timesListed = 0;
  vi.spyOn(window, "fetch").mockImplementation(async (_, { method } = {}) => {
    if (method === "GET") {
      timesListed++;
      return Response.json(styles);
    }
    await new Promise<void>((resolve) => answers.push(resolve));
    return Response.json({});
  });
  const onValueChange = vi.fn();
  show(
    <QueryClientProvider client={new QueryClient()}>
      <ScriptStylePicker value="Calm" onValueChange={onValueChange} />
    </QueryClientProvider>,
  );
  const choose = async (entry: string) => {
    await userEvent.click(page.getByRole("button", { name: "Script style" }));
    await userEvent.click(page.getByRole("menuitem", { name: entry, exact: true }));
  };
  const press = (name: string) => userEvent.click(page.getByRole("button", { name, exact: true }));
  const answerOldest = async () => {
    await expect.poll(() => answers).toHaveLength(1);
    answers.shift()?.();
  };

  await choose("Add");
  await userEvent.fill(page.getByLabelText("Name"), "Dry");
  await userEvent.fill(page.getByLabelText("Details"), "Few words");
  await press("Save");
  await press("Cancel");
  await choose("Add");
  await userEvent.fill(page.getByLabelText("Details"), "Many words");
  await answerOldest();
  await expect.poll(() => timesListed).toBe(2);
  await expect.element(page.getByLabelText("Details")).toHaveValue("Many words");
  await press("Cancel");

  await choose("Delete: Calm");
  await press("Delete");
  await press("Cancel");
  await choose("Delete: Loud");
  await answerOldest();
  await expect.poll(() => onValueChange).toHaveBeenCalledWith("auto");
  await expect.element(page.getByRole("alertdialog")).toBeVisible();
  await press("Delete");
  await expect.poll(() => answers).toHaveLength(1);
});
