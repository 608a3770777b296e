import type { SourceText } from "#i18n";
import { ProcessStep } from "../progress/process-step.tsx";
import type { useJob } from "../progress/use-job.ts";
import { WaitNotice } from "./wait-notice.tsx";

interface JobProgressProps {
  job: Pick<ReturnType<typeof useJob>, "steps" | "minutesLeft">;
  /** What becomes of the job when the page is left. */
  notice: SourceText;
}

/** How far the job of a wizard is. */
export function JobProgress({ job: { steps, minutesLeft }, notice }: JobProgressProps) {
  return (
    <div className="mx-auto flex w-full max-w-125 flex-col gap-6 pt-10">
      <div className="rounded-lg bg-container p-5">
        {steps.map((step) => (
          <ProcessStep key={step.title} {...step} />
        ))}
      </div>
      <WaitNotice minutes={minutesLeft} text={notice} />
    </div>
  );
}
