import { useState } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { show } from "#ui/testing";
import { CodeInput } from "./code-input.tsx";

function Form() {
  const [code, setCode] = useState("");
  return <CodeInput value={code} onChangeProp={setCode} aria-label="Code" />;
}

test("a code that is pasted with the words around it arrives whole, and can be cleared", async () => {
  show(<Form />);
  const field = page.getByLabelText("Code");
  await userEvent.type(field, "12");
  const clipboardData = new DataTransfer();
  clipboardData.setData("text", "code is 123 456.\n");
  const options = { bubbles: true, cancelable: true, clipboardData };
  await userEvent.keyboard("{ControlOrMeta>}a{/ControlOrMeta}");
  field.element().dispatchEvent(new ClipboardEvent("paste", options));
  await expect.element(field).toHaveValue("123456");
  await userEvent.clear(field);
  await expect.element(field).toHaveValue("");
});
