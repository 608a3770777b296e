import type { ExportTaskMessage } from "#app/contract";

/** How much of an export is done, in percent. The rest is for its last message. */
export function exportProgress({
  eta_init,
  eta,
}: Pick<ExportTaskMessage, "eta_init" | "eta">): number {
  if (!(eta_init > 0)) return 0;
  const done = (eta_init - Math.max(eta, 0)) / eta_init;
  return Math.min(Math.max(done * 100, 0), 99);
}
