import type { Reporter, TestModule } from "vitest/node";

/** Names the tests that passed only when they were tried again, with what went wrong first. */
export class RetriedTests implements Reporter {
  onTestRunEnd(files: readonly TestModule[]): void {
    const lines = files.flatMap((file) =>
      [...file.children.allTests("passed")]
        .filter((test) => test.diagnostic()?.flaky)
        .map((test) => {
          const { errors = [] } = test.result();
          const reasons = errors.map(({ message, stacks }) => {
            const at = stacks?.[0];
            return `\n    ${message.trim().split("\n").slice(0, 3).join(" ")}${at ? ` (line ${at.line})` : ""}`;
          });
          return `  ${file.relativeModuleId} > ${test.fullName}${reasons.join("")}`;
        }),
    );
    if (lines.length > 0) console.log(["Passed when tried again:", ...lines, ""].join("\n"));
  }
}
