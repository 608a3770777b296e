/*
 * Checks in a real browser how the text fields treat their value: what they show, what they report
 * and when the caller's value takes over. Each test renders its fields with `show`, acts through
 * real clicks and keys, and then compares the page with what the handlers collected. Where the
 * caller's value or a new render matters, Caller wraps the field and a button press makes the
 * change. The last two tests measure layout and computed styles, which need a browser that really
 * lays out the page.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Input } from "./input.tsx";
import { InputWithButton } from "./input-with-button.tsx";
import { InputWithIcon } from "./input-with-icon.tsx";
import { Caller } from "./testing/caller.tsx";
import { show } from "./testing/show.tsx";
import { Textarea } from "./textarea.tsx";

// 150 lies above the maximum and comes back as 100, and "42px" is cut to its number. The empty row
// expects no report at all, not even on blur, and an empty number field has the value null.
test.each([
  { value: "150", reported: ["100", "100"], shown: 100 },
  { value: "42px", reported: ["42", "42"], shown: 42 },
  { value: "", reported: [], shown: null },
])("a number field left with $value reports $reported", async ({ value, reported, shown }) => {
  const reports: string[] = [];
  const report = (event: { target: HTMLInputElement }) => reports.push(event.target.value);
  // Change and blur report into the same list, so a corrected value is expected there twice.
  show(<Input type="number" min={0} max={100} value={value} onChange={report} onBlur={report} />);
  const field = page.getByRole("spinbutton");
  await userEvent.click(field);
  await userEvent.tab();
  expect(reports).toEqual(reported);
  await expect.element(field).toHaveValue(shown);
});

// The Input has no onChange, so its caller never learns of "own". The field must show it all the
// same, and give it up once the caller's value turns from "first" to "second".
test("a field shows what is typed, and its caller's value as soon as that changes", async () => {
  show(
    <Caller from="first" to="second">
      {(value) => <Input value={value} maxLength={4} showCount />}
    </Caller>,
  );
  const field = page.getByRole("textbox");
  // "first" has 5 characters against a limit of 4: the caller's value is counted in full and not
  // cut.
  await expect.element(page.getByText("5/4")).toBeVisible();
  await userEvent.fill(field, "own");
  await expect.element(field).toHaveValue("own");
  await userEvent.click(page.getByRole("button"));
  await expect.element(field).toHaveValue("second");
});

// The field gets no `value`, so it alone holds its text. The changing `key` only causes a new
// render around it, which must not bring "harbour" back.
test("a cleared field stays empty, and its caller hears of it", async () => {
  const texts: string[] = [];
  const openCard = vi.fn();
  show(
    <Caller from={1} to={2}>
      {(key) => (
        // biome-ignore lint/a11y: stands for a card around the field
        <div onClick={openCard} data-render={key}>
          <InputWithIcon allowClear onChange={(event) => texts.push(event.target.value)} />
        </div>
      )}
    </Caller>,
  );
  const field = page.getByRole("textbox");
  await userEvent.fill(field, "harbour");
  // Forgets any click made while filling, so the check below concerns the Clear button alone.
  openCard.mockClear();
  await userEvent.click(page.getByRole("button", { name: "Clear" }));
  await expect.element(field).toHaveValue("");
  expect(openCard).not.toHaveBeenCalled();
  await userEvent.click(page.getByRole("button", { name: "Change" }));
  await expect.element(field).toHaveValue("");
  // One report for the filling and one for the clearing; the new render adds none.
  expect(texts).toEqual(["harbour", ""]);
});

// Both fields hold text, so emptiness cannot be what disables their buttons.
test("the buttons of a disabled field are disabled too", async () => {
  show(
    <>
      <InputWithIcon allowClear disabled value="harbour" />
      <InputWithButton variant="add" disabled value="um" />
    </>,
  );
  await expect.element(page.getByRole("button", { name: "Clear" })).toBeDisabled();
  await expect.element(page.getByRole("button", { name: "Add" })).toBeDisabled();
});

// React calls a ref again, first with null, whenever the function it is given changes between
// renders. A wrapper that made a new ref function on each render would therefore leave more than
// one call here after three typed letters.
test("a caller's ref is handed its field once, however much is typed", async () => {
  const refs = { Link: vi.fn(), Script: vi.fn() };
  show(
    <>
      <InputWithIcon ref={refs.Link} aria-label="Link" />
      <Textarea ref={refs.Script} aria-label="Script" />
    </>,
  );
  for (const [name, ref] of Object.entries(refs)) {
    const field = page.getByRole("textbox", { name });
    await userEvent.type(field, "abc");
    await expect.element(field).toHaveValue("abc");
    expect(ref.mock.calls).toEqual([[field.element()]]);
  }
});

// The first Enter meets an empty field and must add nothing. The second hands over "um" and
// empties the field, or the button would later hand over "umuh" instead of "uh".
test("typed words are handed over by Enter, and no key reaches the page's shortcuts", async () => {
  const words: string[] = [];
  const shortcut = vi.fn();
  document.addEventListener("keydown", shortcut);
  show(<InputWithButton variant="add" onClick={(word) => words.push(word)} />);
  await userEvent.click(page.getByRole("textbox"));
  await userEvent.keyboard("{Enter}um{Enter}uh");
  await userEvent.click(page.getByRole("button", { name: "Add" }));
  // Removed before the expectations, so that a failing one does not leave the listener to the next
  // tests.
  document.removeEventListener("keydown", shortcut);
  expect(words).toEqual(["um", "uh"]);
  await expect.element(page.getByRole("textbox")).toHaveValue("");
  expect(shortcut).not.toHaveBeenCalled();
});

test("the coloured passages lie exactly below the text while it scrolls", async () => {
  // Nine sentences with two passages each make the 18 expected below. The quotes of the last part
  // enclose a line break and must not count as a passage, and the <b> must stay plain text.
  const text = `${'He says "good <b>morning</b>" and “waves”, then leaves.\n'.repeat(9)}A "lone\n" one\n`;
  show(<Textarea value={text} highlightDoubleQuoted className="h-24 w-50 p-5" />);
  const box = page.getByRole("textbox").element();
  const layer = box.previousElementSibling;
  if (!layer) throw new Error("The text box has no layer");
  const passages = [...layer.querySelectorAll("span")].map((passage) => passage.textContent);
  expect(passages).toHaveLength(18);
  expect(passages.slice(0, 2)).toEqual(['"good <b>morning</b>"', "“waves”"]);
  box.scrollTop = box.scrollHeight;
  // The scroll event comes after the assignment, so the layer follows a moment later.
  await expect.poll(() => layer.scrollTop).toBe(box.scrollTop);
  // Equal height and inner width mean that both wrap the text alike. The line break at the very
  // end matters here, since a text box gives it a line of its own and an ordinary element does
  // not.
  expect([layer.scrollHeight, layer.clientWidth]).toEqual([box.scrollHeight, box.clientWidth]);
});

test("the scroll masks show where there is more text", async () => {
  show(<Textarea value={"line\n".repeat(30)} useScrollMask className="h-24" />);
  const box = page.getByRole("textbox").element();
  // Gives the opacities in page order: the mask for text above, then the one for text below.
  // Thirty lines overflow the box, so at 40 pixels there is more on both sides.
  const masks = () =>
    [...(box.parentElement?.querySelectorAll("div") ?? [])].map((mask) =>
      Number(getComputedStyle(mask).opacity),
    );
  await expect.poll(masks).toEqual([0, 1]);
  box.scrollTop = 40;
  await expect.poll(masks).toEqual([1, 1]);
  box.scrollTop = box.scrollHeight;
  await expect.poll(masks).toEqual([1, 0]);
});
