import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { show } from "#ui/testing";
import { loadOnUse } from "./load-on-use.tsx";

test("a part whose script can't be fetched says so, and is fetched the next time", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  const load = vi.fn().mockRejectedValueOnce(new Error("offline"));
  load.mockResolvedValue(() => "Upload video");
  const Part = loadOnUse(load, { Failed: () => "Please try again later" });

  const close = show(<Part />);
  await expect.element(page.getByText("Please try again later")).toBeVisible();
  expect(document.querySelector("[aria-busy]")).toBeNull();
  expect(log).toHaveBeenCalledOnce();
  close();
  show(<Part />);
  await expect.element(page.getByText("Upload video")).toBeVisible();
});
