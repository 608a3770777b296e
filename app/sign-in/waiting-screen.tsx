import { Progress } from "#ui";

/** Covers the whole window, above everything else. */
export function WaitingScreen({ progress }: { progress: number }) {
  return (
    <div aria-busy className="fixed inset-0 z-9999 flex items-center justify-center bg-background">
      <Progress value={progress} aria-label="Lumora" className="w-80" />
    </div>
  );
}
