// Records the clips of the editor's tutorial in the built application, into the service's static content:
// npx vite build && npx tsx scripts/record-tutorial.ts [part of a clip's name]
import { execFileSync } from "node:child_process";
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type { Locator, Page } from "playwright-core";
import { probe } from "../platform/web-service/media/probe.ts";
import { writeSpokenFilm } from "../platform/web-service/samples/spoken-film.ts";
import { type Application, openApplication } from "../tests/open-application.ts";
import { signUp } from "../tests/sign-up.ts";

const target = fileURLToPath(
  new URL("../platform/web-service/static-content/files/user-guide/", import.meta.url),
);
/** Of the window; in the shape of the tutorial's frames. */
const size = { width: 960, height: 600 };
/** Milliseconds of one picture while the pointer moves. */
const STEP = 40;

/** Between two of them lies a silence that is long enough to be trimmed. */
const scenes = [
  { view: "lake-morning", text: "Good morning from the lake." },
  {
    view: "forest-day",
    text: "We left the city um very early. The water is calm and the air is fresh.",
  },
  {
    view: "mountains-morning",
    text: "Bring warm shoes and um a good friend. The path is easy and it takes one hour.",
  },
  {
    view: "lake-evening",
    text: "Please stay until the evening. That is the best moment of the day.",
  },
];

/** Takes the pictures of a clip one by one, so that a busy machine doesn't slow the film down. */
class Camera {
  private readonly pictures: { path: string; duration: number }[] = [];
  private place = { x: size.width * 0.6, y: size.height * 0.6 };

  constructor(
    readonly page: Page,
    private readonly folder: string,
  ) {}

  /** Shows the page as it is for some milliseconds. */
  async hold(duration: number): Promise<void> {
    const path = join(this.folder, `${this.pictures.length}.png`);
    await this.page.screenshot({ path, caret: "initial" });
    this.pictures.push({ path, duration });
  }

  async pointAt(aim: Locator): Promise<void> {
    const box = await aim.boundingBox();
    if (!box) throw new Error("There is nothing to point at");
    const from = this.place;
    const to = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
    const steps = 6 + Math.round(Math.hypot(to.x - from.x, to.y - from.y) / 50);
    for (let step = 1; step <= steps; step++) {
      const way = (1 - Math.cos((Math.PI * step) / steps)) / 2;
      this.place = { x: from.x + (to.x - from.x) * way, y: from.y + (to.y - from.y) * way };
      await this.page.mouse.move(this.place.x, this.place.y);
      await this.hold(STEP);
    }
  }

  async press(aim: Locator, after = 900): Promise<void> {
    await this.pointAt(aim);
    await this.hold(250);
    await this.page.mouse.down();
    await this.hold(120);
    await this.page.mouse.up();
    await this.settle(after);
  }

  async select(first: Locator, last: Locator): Promise<void> {
    await this.pointAt(first);
    await this.hold(250);
    await this.page.mouse.down();
    await this.pointAt(last);
    await this.page.mouse.up();
    await this.settle(700);
  }

  async write(text: string): Promise<void> {
    for (const letter of text) {
      await this.page.keyboard.type(letter);
      await this.hold(110);
    }
  }

  /** Waits until the page has done what it was asked for. */
  async settle(duration: number): Promise<void> {
    await this.hold(STEP);
    await this.page.waitForTimeout(1500);
    await this.hold(duration);
  }

  /** Makes the clip of its pictures. */
  async develop(path: string): Promise<void> {
    const last = this.pictures[this.pictures.length - 1];
    const list = [...this.pictures, { ...last, duration: 0 }].map(
      (picture) => `file '${picture.path}'\nduration ${picture.duration / 1000}`,
    );
    const script = join(this.folder, "pictures.txt");
    await writeFile(script, list.join("\n"));
    execFileSync("ffmpeg", [
      "-v",
      "error",
      "-y",
      "-f",
      "concat",
      "-safe",
      "0",
      "-i",
      script,
      "-vf",
      "fps=25,scale=1068:668:flags=lanczos",
      "-c:v",
      "libx264",
      "-preset",
      "veryslow",
      "-crf",
      "26",
      "-pix_fmt",
      "yuv420p",
      "-movflags",
      "+faststart",
      path,
    ]);
  }
}

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const wordOf = (page: Page, text: string) =>
  page.locator("[data-word-id]").filter({ hasText: new RegExp(`^${text}$`) });

/** By the names that the dialog asks for. */
const clips: Record<string, (camera: Camera) => Promise<void>> = {
  async help_model_change(camera) {
    const { page } = camera;
    await camera.press(page.getByRole("tab", { name: "Caption" }), 1600);
    await camera.press(page.getByRole("tab", { name: "Trim" }), 1400);
  },
  async help_model_delete(camera) {
    const { page } = camera;
    await camera.select(wordOf(page, "We"), wordOf(page, "early\\."));
    await camera.press(page.getByRole("dialog").getByRole("button", { name: "Delete" }), 2000);
  },
  async help_model_smarttrim(camera) {
    const { page } = camera;
    await camera.press(button(page, "Smart trim"), 1800);
    await camera.press(button(page, "Remove"), 2000);
  },
  async help_model_correct(camera) {
    const { page } = camera;
    await camera.press(wordOf(page, "shoes"));
    await camera.press(page.getByRole("dialog").getByRole("button", { name: "Correct" }), 500);
    await page.keyboard.press("Control+a");
    await camera.hold(300);
    await camera.write("clothes");
    await camera.press(
      page.getByRole("dialog").getByRole("button", { name: "Correct", exact: true }),
      1800,
    );
  },
  async help_model_captionstyle(camera) {
    const { page } = camera;
    await camera.press(button(page, "Style"), 900);
    const cards = page.getByRole("button").filter({ hasText: "Lumora" });
    await camera.press(cards.nth(3), 1200);
    await camera.press(cards.nth(5), 1800);
  },
  async help_model_addbroll(camera) {
    const { page } = camera;
    await camera.press(wordOf(page, "lake\\."));
    await camera.press(page.getByRole("dialog").getByRole("button", { name: "Add" }), 700);
    await camera.press(page.getByRole("menuitem", { name: "Add B-roll" }), 1200);
    const card = page.getByRole("region", { name: "B-roll" }).getByRole("button", { name: "Add" });
    await camera.press(card.first(), STEP);
    // The film that was added has to arrive.
    await page.waitForTimeout(8000);
    await camera.hold(2200);
  },
  async help_model_music(camera) {
    const { page } = camera;
    await camera.press(button(page, "Music"), 1000);
    await camera.press(button(page, "Add").first(), 2200);
  },
};

/** A project over a film of landscapes. The clips are silent, so its words needn't be said at their times. */
async function addProject({ service }: Application, folder: string, email: string) {
  const film = join(folder, "By the lake.mp4");
  await writeSpokenFilm(film, scenes, new AbortController().signal);
  const { duration } = await probe(film);

  const silence = "";
  const parts = scenes.flatMap(({ text }) => [...text.split(" "), silence]).slice(0, -1);
  const length = (part: string) => (part === silence ? 4 : 1);
  const unit = (duration * 1000) / parts.reduce((sum, part) => sum + length(part), 0);
  let time = 0;
  const words = parts.flatMap((text) => {
    const begin_time = Math.round(time);
    time += length(text) * unit;
    return text === silence ? [] : { text, begin_time, end_time: Math.round(time) };
  });
  return service.addProject(email, film, words);
}

async function nameFillerWord({ page, service }: Application, word: string): Promise<void> {
  const token = await page.evaluate(() => localStorage.getItem("lumora-token"));
  const headers = { "Content-Type": "application/json", Authorization: `Bearer ${token}` };
  const body = JSON.stringify({ fillerwords: [word] });
  await fetch(`${service.address}/account/preferences`, { method: "PATCH", headers, body });
}

async function openEditor(page: Page, projectId: string): Promise<void> {
  await page.evaluate(async () => {
    const guides = ["editor", "editor_first_caption_sonner", "operation_on_close_btn"];
    for (const guide of [...guides, "toggle_in_editor_header", "smarttrim_in_editor_header"])
      localStorage.setItem(`lumora-guide_${guide}`, "true");
    localStorage.setItem("lumora-theme", "dark");
  });
  const devtools = await page.context().newCDPSession(page);
  const metrics = { ...size, deviceScaleFactor: 2, mobile: false };
  await devtools.send("Emulation.setDeviceMetricsOverride", metrics);
  await page.goto(`${new URL(page.url()).origin}/dashboard/editor/${projectId}`);
  await button(page, "Export").waitFor();
  await page.evaluate(showPointer);
  await raiseTimeline(page);
  // Thumbnails and waveform come a little later.
  await page.waitForTimeout(15_000);
}

/** Gives the timeline room for two tracks. */
async function raiseTimeline(page: Page): Promise<void> {
  const edge = await page.getByRole("separator").last().boundingBox();
  if (!edge) return;
  const [x, y] = [edge.x + edge.width / 2, edge.y + edge.height / 2];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x, y - 60, { steps: 5 });
  await page.mouse.up();
}

/** Pictures of a page have no pointer, so the page draws one. */
function showPointer(): void {
  const pointer = document.createElement("div");
  pointer.innerHTML =
    '<svg width="26" height="26" viewBox="0 0 26 26"><path d="M4 2v19l5-5 3 7 4-2-3-7h7z" fill="#fff" stroke="#000" stroke-width="1.5"/></svg>';
  pointer.style.cssText = "position:fixed;left:0;top:0;z-index:9999;pointer-events:none";
  document.body.append(pointer);
  for (const event of ["mousemove", "mousedown", "mouseup"] as const)
    window.addEventListener(
      event,
      ({ clientX, clientY, buttons }) => {
        const size = buttons ? 0.85 : 1;
        pointer.style.transform = `translate(${clientX - 4}px, ${clientY - 2}px) scale(${size})`;
      },
      true,
    );
}

/** Every clip begins with the film as it came. */
async function startAnew(page: Page): Promise<void> {
  const undo = button(page, "Undo");
  while (await undo.isEnabled()) await undo.click();
  await button(page, "Transcript").click();
  // Another view closes the tools of this one.
  await page.getByRole("tab", { name: "Caption" }).click();
  await page.getByRole("tab", { name: "Trim" }).click();
  await page.mouse.move(size.width * 0.6, size.height * 0.6);
  await page.waitForTimeout(2000);
}

const [part = ""] = process.argv.slice(2);
const folder = await mkdtemp(join(tmpdir(), "lumora-tutorial-"));
const application = await openApplication();
try {
  await mkdir(target, { recursive: true });
  const email = "ann@example.org";
  await signUp(application, email);
  const { page } = application;
  await nameFillerWord(application, "um");
  await openEditor(page, await addProject(application, folder, email));
  for (const [name, act] of Object.entries(clips)) {
    if (!name.includes(part)) continue;
    const pictures = join(folder, name);
    await mkdir(pictures);
    await startAnew(page);
    const camera = new Camera(page, pictures);
    await camera.hold(700);
    await act(camera);
    await camera.develop(join(target, `${name}.mp4`));
    console.log(name);
  }
} finally {
  await application.close();
  await rm(folder, { recursive: true });
}
