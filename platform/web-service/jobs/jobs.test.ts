import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { TaskErrorCode } from "#app/contract";
import { Collection } from "../records/collection.ts";
import { TestControl } from "../test-control.ts";
import type { JobRecord } from "./job.ts";
import { Jobs } from "./jobs.ts";
import { runProgram, startProgram } from "./start-program.ts";

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "jobs-"));
});
afterEach(() => rmSync(folder, { recursive: true }));

const control = new TestControl();
const open = (gigabytes = 16) =>
  new Jobs(
    new Collection<JobRecord>(join(folder, "records")),
    join(folder, "files"),
    undefined,
    control,
    gigabytes * 2 ** 30,
  );
const start = (jobs: Jobs, projectId: string, account = "ada") =>
  jobs.start("captions", account, { projectId, duration: 1 });

/** A job of which the test decides when it ends. */
function gates() {
  const opened = new Map<string, () => void>();
  return {
    begun: () => [...opened.keys()],
    end: (name: string) => opened.get(name)?.(),
    pass: (name: string, signal: AbortSignal) =>
      new Promise<void>((resolve, reject) => {
        opened.set(name, resolve);
        signal.addEventListener("abort", () => reject(signal.reason));
      }),
  };
}

test("two long jobs run at a time, in order, and quick ones don't wait for them", async () => {
  const jobs = open();
  const { begun, end, pass } = gates();
  jobs.define("captions", async ({ input }, { signal }) => {
    await pass(input.projectId, signal);
    return { subtitles: input.projectId };
  });
  const [a, b, c, d] = ["a", "b", "c", "d"].map((name) => start(jobs, name));
  await expect.poll(begun).toEqual(["a", "b"]);
  expect(jobs.progress(c ?? "")).toMatchObject({ status: "SUBMITTED" });
  await jobs.stop(c ?? "");
  end("b");
  await expect.poll(begun).toEqual(["a", "b", "d"]);
  expect(jobs.progress(b ?? "")).toMatchObject({
    status: "COMPLETE",
    result: { subtitles: "b" },
  });
  expect(jobs.progress(a ?? "")?.status).toBe("PROGRESSING");

  jobs.define("export", async () => ({}), { lane: "quick" });
  const parameters = {
    ...({ resolution: "480P", quality: "standard", format: "mp4", vcodec: "h264" } as const),
    ...({ subtitle_format: "", frame_rate: "", export_name: "" } as const),
  };
  const quick = jobs.start("export", "ada", { projectId: "e", draft: "", parameters });
  await expect.poll(() => jobs.progress(quick)?.status).toBe("COMPLETE");
  expect(jobs.progress(d ?? "")?.status).toBe("PROGRESSING");
  await jobs.close();
});

test("accounts take turns, each with its jobs in their order", async () => {
  const jobs = open();
  const { begun, end, pass } = gates();
  jobs.define("captions", async ({ input }, { signal }) => {
    await pass(input.projectId, signal);
    return {};
  });
  for (const name of ["a1", "a2", "a3", "a4", "a5"]) start(jobs, name, "ada");
  const stopped = start(jobs, "b0", "bob");
  for (const name of ["b1", "b2"]) start(jobs, name, "bob");
  start(jobs, "c1", "cem");
  await jobs.stop(stopped);
  const order = ["a1", "a2", "b1", "c1", "a3", "b2", "a4", "a5"];
  for (const [index, name] of order.entries()) {
    await expect.poll(begun).toEqual(order.slice(0, index + 2));
    end(name);
  }
  await jobs.close();
});

test("a short job has a place beside long ones, whoever asked for those", async () => {
  const jobs = open();
  const { begun, end, pass } = gates();
  const minutes = 60_000;
  jobs.define(
    "captions",
    async ({ input }, { signal }) => {
      await pass(input.projectId, signal);
      return {};
    },
    { estimate: async ({ duration }) => duration * minutes },
  );
  const ask = (projectId: string, account: string, duration: number) =>
    jobs.start("captions", account, { projectId, duration });
  for (const name of ["long 1", "long 2", "long 3"]) ask(name, "ada", 60);
  const stopped = ask("stopped", "ada", 1);
  await jobs.stop(stopped);
  ask("long 4", "bob", 60);
  ask("next film", "ada", 1);
  ask("film", "bob", 1);
  const order = ["long 1", "long 2", "next film", "film"];
  await expect.poll(begun).toEqual(order.slice(0, 3));
  end("next film");
  await expect.poll(begun).toEqual(order);
  // The place isn't for long ones, and they are taken up when one of their own has ended.
  end("film");
  await pause(50);
  expect(begun()).toEqual(order);
  end("long 1");
  await expect.poll(begun).toEqual([...order, "long 3"]);
  end("long 2");
  await expect.poll(begun).toEqual([...order, "long 3", "long 4"]);
  await jobs.close();
});

test.each([
  // Of a computer's memory, a part is never there for programs.
  { gigabytes: 3.8, atFirst: ["long 1"] },
  { gigabytes: 7.7, atFirst: ["long 1", "short"] },
  { gigabytes: 15.5, atFirst: ["long 1", "long 2", "short"] },
])("$gigabytes GB of memory have room for $atFirst", async ({ gigabytes, atFirst }) => {
  const jobs = open(gigabytes);
  const { begun, end, pass } = gates();
  jobs.define(
    "captions",
    async ({ input }, { signal }) => {
      await pass(input.projectId, signal);
      return {};
    },
    { estimate: ({ duration }) => duration },
  );
  for (const projectId of ["long 1", "long 2", "long 3"]) {
    jobs.start("captions", "ada", { projectId, duration: 60 * 60_000 });
  }
  jobs.start("captions", "bob", { projectId: "short", duration: 1000 });
  await expect.poll(begun).toEqual(atFirst);
  await pause(50);
  expect(begun()).toEqual(atFirst);
  // Whoever waits has a turn all the same.
  for (const name of atFirst) end(name);
  await expect.poll(() => begun().length).toBeGreaterThan(atFirst.length);
  await jobs.close();
});

test("a job that turns out to be long doesn't hold up short ones", async () => {
  const jobs = open();
  const { begun, end, pass } = gates();
  const now = vi.spyOn(performance, "now");
  onTestFinished(() => void vi.restoreAllMocks());
  jobs.define("captions", async ({ input }, { signal, report }) => {
    await pass(input.projectId, signal);
    report(0.1);
    await pass(`rest of ${input.projectId}`, signal);
    return {};
  });
  for (const name of ["a", "b", "c"]) start(jobs, name);
  await expect.poll(begun).toEqual(["a", "b"]);
  now.mockReturnValue(performance.now() + 10 * 60_000);
  end("a");
  end("b");
  await expect.poll(begun).toEqual(["a", "b", "rest of a", "rest of b", "c"]);
  await jobs.close();
});

test("a full disk is told as such, also while no end can be written", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  const jobs = open();
  jobs.define("captions", async () => {
    rmSync(join(folder, "records"), { recursive: true });
    throw new Error("ffmpeg ended with 1: film.mp4: No space left on device");
  });
  const id = start(jobs, "a");
  const ends = async () => {
    const seen = [];
    for await (const { status, error_code } of jobs.follow(id)) seen.push([status, error_code]);
    return seen.at(-1);
  };
  expect(await ends()).toEqual(["ERROR", TaskErrorCode.STORAGE_FULL]);
});

test("however many quick jobs are asked for, four run at a time", async () => {
  const jobs = open();
  let running = 0;
  const seen: number[] = [];
  const work = async () => {
    seen.push(++running);
    await pause(10);
    running--;
    return {};
  };
  jobs.define("overview", work, { lane: "quick" });
  const ids = Array.from({ length: 9 }, () => jobs.start("overview", "ada", { projectId: "" }));
  await expect.poll(() => ids.every((id) => jobs.progress(id)?.status === "COMPLETE")).toBe(true);
  expect(Math.max(...seen)).toBe(4);
});

test("a job is interrupted by the service's end and taken up by its next start", async () => {
  const before = open();
  const seen: string[] = [];
  const { begun, pass } = gates();
  const folders: string[] = [];
  before.define("captions", async ({ input }, { signal, folder }) => {
    folders.push(folder);
    writeFileSync(join(folder, "half"), "");
    await pass(input.projectId, signal);
    return {};
  });
  const ids = ["a", "b", "c"].map((name) => start(before, name));
  await expect.poll(begun).toHaveLength(2);
  await before.close();
  expect(readdirSync(join(folder, "files"))).toEqual([]);

  const after = open();
  // A program that a kill left behind goes on writing.
  for (const old of folders) mkdirSync(old);
  after.define("captions", async ({ input }, { folder }) => {
    seen.push(input.projectId);
    expect(readdirSync(folder)).toEqual([]);
    return { subtitles: input.projectId };
  });
  after.resume();
  await expect
    .poll(() => ids.map((id) => after.progress(id)?.status))
    .toEqual(Array(3).fill("COMPLETE"));
  expect(seen).toEqual(["a", "b", "c"]);
  // What has ended stays so.
  const last = open();
  last.resume();
  expect(last.progress(ids[0] ?? "")).toMatchObject({ result: { subtitles: "a" } });
});

test("who follows a job hears the time left by the share done, and how it ends", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const jobs = open();
  jobs.define(
    "captions",
    async (_, { report }) => {
      await pause(100);
      // The computer was asleep.
      vi.setSystemTime(Date.now() + 60 * 60_000);
      report(0.5, "ANALYZING");
      await pause(400);
      report(0.2);
      await pause(300);
      return {};
    },
    { estimate: () => 4000 },
  );
  const shares = [];
  const steps = new Set();
  let longest = 0;
  let last: string | undefined;
  for await (const { status, eta_init, eta, step } of jobs.follow(start(jobs, "a"))) {
    last = status;
    if (status === "PROGRESSING") shares.push(Math.round((1 - eta / eta_init) * 10));
    steps.add(step);
    longest = Math.max(longest, eta_init);
  }
  expect(longest).toBeLessThan(10_000);
  expect(last).toBe("COMPLETE");
  expect(new Set(shares)).toEqual(new Set([0, 5]));
  expect(steps).toContain("ANALYZING");
});

test("who is slow to listen hears the end too", async () => {
  const jobs = open();
  const { begun, end, pass } = gates();
  jobs.define("captions", async ({ input }, { signal }) => {
    await pass(input.projectId, signal);
    return {};
  });
  const id = start(jobs, "a");
  await expect.poll(begun).toEqual(["a"]);
  const heard = [];
  for await (const { status } of jobs.follow(id)) {
    heard.push(status);
    end("a");
    await expect.poll(() => jobs.progress(id)?.status).toBe("COMPLETE");
  }
  expect(heard).toEqual(["PROGRESSING", "COMPLETE"]);
});

test("a job that can't be estimated is begun, now and after a restart", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  const fail = () => {
    throw new Error("The input is broken");
  };
  const jobs = open();
  jobs.define("captions", async () => fail(), { estimate: fail });
  control.holdNextJob("captions");
  const id = start(jobs, "a");
  await jobs.close();
  const next = open();
  next.define("captions", async () => fail(), { estimate: fail });
  next.resume();
  await expect.poll(() => next.progress(id)?.status).toBe("ERROR");
});

test("a test holds, fails and flags the next job", async () => {
  const jobs = open();
  jobs.define("captions", async () => ({}));
  const release = control.holdNextJob("captions");
  control.flagNextJob("captions", 3);
  const held = start(jobs, "a");
  await pause(20);
  expect(jobs.progress(held)?.status).toBe("PROGRESSING");
  release();
  await expect.poll(() => jobs.progress(held)).toMatchObject({ risk_result: 3 });

  control.failNextJob("captions", 2);
  const failed = start(jobs, "b");
  await expect.poll(() => jobs.progress(failed)).toMatchObject({ status: "ERROR", error_code: 2 });
  control.holdNextJob("captions");
  const stopped = start(jobs, "c");
  await jobs.stop(stopped);
  expect(jobs.progress(stopped)).toBeUndefined();
});

test("a program ends with its job, and says why it ended badly", async () => {
  const stopping = new AbortController();
  const sleeping = startProgram("sleep", ["60"], stopping.signal);
  stopping.abort();
  await expect(sleeping.ended).rejects.toThrow();
  const { signal } = new AbortController();
  const missing = join(folder, "missing");
  await expect(runProgram("ls", [missing], signal)).rejects.toThrow(/ls ended with 2: .*missing/);
  await expect(runProgram("no-such-program", [], signal)).rejects.toThrow("ENOENT");
  await runProgram("touch", [missing], signal);
  expect(existsSync(missing)).toBe(true);
  // Ctrl C reaches the whole group of the service, to which it doesn't belong.
  await runProgram("sh", ["-c", "test $(ps -o pgid= -p $$) = $$"], signal);
});

test.runIf(process.platform === "linux")(
  "programs leave processors and memory to the service",
  async () => {
    vi.stubEnv("LUMORA_FULL_PRIORITY", "");
    onTestFinished(() => void vi.unstubAllEnvs());
    const stopping = new AbortController();
    onTestFinished(() => stopping.abort());
    // Of two at once, the system refuses to lower the second at first.
    const programs = [1, 2].map(() =>
      startProgram("sh", ["-c", "echo $$; exec sleep 600"], stopping.signal),
    );
    for (const { stdout } of programs) {
      const [pid] = await once(createInterface(stdout), "line");
      const told = (name: string) => readFileSync(`/proc/${pid}/${name}`, "utf8");
      expect(told("oom_score_adj")).toBe("1000\n");
      if (!existsSync("/proc/self/autogroup")) continue;
      await expect.poll(() => told("autogroup")).toMatch(/nice 10$/m);
    }
  },
);

test("programs end with a service that is killed", async () => {
  const startProgram = new URL("start-program.ts", import.meta.url).href;
  const script = `import { startProgram } from "${startProgram}";
    const { signal } = new AbortController();
    const { stdout } = startProgram("sh", ["-c", "echo $$; sleep 600; true"], signal);
    stdout.pipe(process.stdout);`;
  const node = ["--import", "tsx", "--input-type=module", "--eval", script];
  const service = spawn(process.execPath, node, { stdio: ["ignore", "pipe", "inherit"] });
  const [program] = await once(createInterface(service.stdout), "line");
  const stateOf = (pid: string) => spawnSync("ps", ["-o", "stat=", "-p", pid]).stdout.toString();
  expect(stateOf(program)).toMatch(/^[SR]/);
  service.kill("SIGKILL");
  // One that has ended may stay in the list until somebody asks for its exit code.
  await expect.poll(() => stateOf(program)).toMatch(/^(Z|$)/);
});
