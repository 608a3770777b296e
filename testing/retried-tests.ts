import type {
  Reporter,
  RunnerTaskResult,
  RunnerTaskResultPack,
  TestCase,
  TestModule,
  Vitest,
} from "vitest/node";

type TestError = NonNullable<RunnerTaskResult["errors"]>[number];

/**
 * Shows what went wrong with a test as soon as it is tried again, and names at the end the tests that passed
 * only then.
 */
export class RetriedTests implements Reporter {
  private vitest?: Vitest;
  /** How many errors of a test have been shown, by its id. */
  private readonly shown = new Map<string, number>();

  onInit(vitest: Vitest): void {
    this.vitest = vitest;
  }

  /** The runner calls it with every change, though its own type of a reporter leaves it out. */
  onTaskUpdate(changes: RunnerTaskResultPack[]): void {
    for (const [id, result] of changes) {
      // What fails for good is shown by the runner itself.
      if (!result?.retryCount || result.state === "fail") continue;
      const test = this.vitest?.state.getReportedEntityById(id);
      const errors = result.errors?.slice(this.shown.get(id)) ?? [];
      if (test?.type !== "test" || errors.length === 0) continue;
      this.shown.set(id, result.errors?.length ?? 0);
      console.log(`Failed, and is tried again:\n${describe(test, errors)}\n`);
    }
  }

  onTestRunEnd(files: readonly TestModule[]): void {
    const lines = files.flatMap((file) =>
      [...file.children.allTests("passed")]
        .filter((test) => test.diagnostic()?.flaky)
        .map((test) => describe(test, test.result().errors ?? [])),
    );
    if (lines.length > 0) console.log(["Passed when tried again:", ...lines, ""].join("\n"));
  }
}

/** The test, and the beginning of each error with its place. */
function describe(test: TestCase, errors: readonly TestError[]): string {
  const reasons = errors.map(({ message, stacks }) => {
    const at = stacks?.[0];
    return `\n    ${message.trim().split("\n").slice(0, 3).join(" ")}${at ? ` (line ${at.line})` : ""}`;
  });
  return `  ${test.module.relativeModuleId} > ${test.fullName}${reasons.join("")}`;
}
