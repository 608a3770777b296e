import { fitFileName } from "../lib/files.ts";
import { failWithoutAnswer } from "./refusal.ts";

/** Browsers give no sign that they have read an object address; this is plenty. */
const ADDRESS_LIFE = 60_000;

/**
 * Saves the file at an address under a name. Resolves once the system has it.
 * @param isDirectlyDownload false for results of the AI tools. The page has shown those already,
 *   and the browser's copy lacks the headers that allow the page to read it.
 */
export async function downloadFile(
  url: string,
  fileName: string,
  isDirectlyDownload = true,
): Promise<void> {
  const cache = isDirectlyDownload ? "default" : "reload";
  const response = await fetch(url, { cache }).catch(failWithoutAnswer);
  if (!response.ok) {
    throw new Error(`The download of "${fileName}" was answered with status ${response.status}`);
  }
  const address = URL.createObjectURL(await response.blob().catch(failWithoutAnswer));
  const link = document.createElement("a");
  link.href = address;
  link.download = fitFileName(fileName);
  link.click();
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFE);
}
