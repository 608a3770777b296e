import type { Reporter, TestModule } from "vitest/node";

/** Names the tests that passed only when they were tried again. */
export class RetriedTests implements Reporter {
  onTestRunEnd(files: readonly TestModule[]): void {
    const tests = files.flatMap((file) => [...file.children.allTests("passed")]);
    const names = tests
      .filter((test) => test.diagnostic()?.flaky)
      .map((test) => `  ${test.module.relativeModuleId} > ${test.fullName}`);
    if (names.length > 0) console.log(["Passed when tried again:", ...names, ""].join("\n"));
  }
}
