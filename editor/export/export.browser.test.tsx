import { Provider } from "jotai";
import { Toaster } from "sonner";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import type { ExportTaskMessage } from "#app/contract";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { cleanupEditorPage, openProject } from "../page/open-project.ts";
import { fakeService, newProject } from "../testing/fake-service.ts";
import { ExportButton } from "./export-button.tsx";

afterEach(cleanupEditorPage);

const button = (name: string) => page.getByRole("button", { name, exact: true });

/** The export button over a project, and the stream by which the service tells about the export. */
function openHeader() {
  const service = fakeService(newProject("1"));
  openProject(newProject("1"));
  const { readable, writable } = new TransformStream<string, string>();
  const writer = writable.getWriter();
  const sent: unknown[] = [];
  const answerProject = vi.mocked(fetch).getMockImplementation() ?? expect.unreachable();
  vi.mocked(fetch).mockImplementation(async (input, init) => {
    const address = new Request(input).url;
    if (address.endsWith("/subtitles")) return new Response("1\n00:00:00,000 --> ...");
    if (!address.endsWith("/exports")) return answerProject(input, init);
    sent.push(JSON.parse(String(init?.body)));
    return new Response(readable.pipeThrough(new TextEncoderStream()));
  });
  show(
    <Provider store={store}>
      <Toaster />
      <ExportButton />
    </Provider>,
  );
  const tell = (fields: Partial<ExportTaskMessage>) => {
    const message: ExportTaskMessage = {
      status: "PROGRESSING",
      task_id: "7",
      file_name: "Film 1",
      format: "mp4",
      eta_init: 10_000,
      eta: 10_000,
      ...fields,
    };
    return writer.write(`data: ${JSON.stringify(message)}\n\n`);
  };
  return { service, sent, tell, breakOff: () => writer.abort("The service has ended") };
}

async function startExport() {
  await button("Export").click();
  await page.getByRole("dialog").getByRole("button", { name: "Export" }).click();
}

test("an export is followed to its file, whether or not its card is open", async () => {
  const { service, sent, tell } = openHeader();
  await startExport();
  await tell({});
  await expect.element(page.getByText("0.00% File processing")).toBeVisible();
  expect(service.saved).toHaveLength(1);
  expect(sent).toEqual([
    {
      resolution: "1080P",
      quality: "standard",
      format: "mp4",
      vcodec: "h264",
      subtitle_format: "",
      frame_rate: "25",
      export_name: "Film 1",
    },
  ]);

  await button("Close").click();
  await tell({ eta: 5000 });
  const counter = page.getByRole("button", { name: "Exporting (1)" });
  await expect.element(page.getByText("File processing")).not.toBeInTheDocument();
  await counter.click();
  await expect.element(page.getByText("50.00% File processing")).toBeVisible();

  await tell({ status: "COMPLETE", output_url: "https://host/film.mp4" });
  await expect.element(page.getByText("Export complete")).toBeVisible();
  await expect.element(button("Download")).toBeVisible();
  await expect.element(counter).not.toBeInTheDocument();
});

test("who has pressed something on the card goes on elsewhere with the next press", async () => {
  const { tell } = openHeader();
  show(<input aria-label="Elsewhere" />);
  await startExport();
  await tell({});
  vi.spyOn(window, "open").mockReturnValue(window);
  await tell({ status: "COMPLETE", output_url: "https://host/film.mp4" });
  await button("View").click();
  await expect.element(button("View")).toHaveFocus();
  const elsewhere = page.getByRole("textbox", { name: "Elsewhere" });
  await elsewhere.click();
  await expect.element(elsewhere).toHaveFocus();
});

test("subtitles are downloaded once, under a name that programs open", async () => {
  const { tell } = openHeader();
  const saved: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    saved.push(this.download);
  });
  await button("Export").click();
  await page.getByRole("combobox", { name: "Subtitle Export" }).click();
  await page.getByRole("option", { name: "Export as SRT" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Export" }).click();
  await tell({});
  await tell({ subtitle_url: "https://host/subtitles" });
  await tell({ subtitle_url: "https://host/subtitles" });
  await tell({ subtitle_url: "https://host/subtitles", status: "COMPLETE" });
  await expect.element(page.getByText("Export complete")).toBeVisible();
  await expect.poll(() => saved).toEqual(["Film 1.srt"]);
});

test("an export that can't start says why and can be tried again; a lost one leaves no card", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { service, tell, breakOff } = openHeader();
  service.beforeSave = () => Promise.reject(new TypeError("No network"));
  await startExport();
  await expect.element(page.getByText("The service can't be reached")).toBeVisible();
  service.beforeSave = async () => {};
  await page.getByRole("dialog").getByRole("button", { name: "Export" }).click();
  await tell({});
  await expect.element(page.getByText("File processing")).toBeVisible();
  await tell({ subtitle_url: "https://host/missing" });
  await expect.element(page.getByText("Subtitle export failed")).toBeVisible();
  await breakOff();
  await expect.element(page.getByText("The export goes on.")).toBeVisible();
  await expect.element(page.getByText("File processing")).not.toBeInTheDocument();
});
