import { fileURLToPath } from "node:url";

export interface WebServiceSettings {
  /** The beta's white list: addresses, or "@domain" for all of one. Without it everybody may join. */
  admitted?: string[];
  /** Addresses on the wait list whose questionnaire is still open. */
  waiting: string[];
  /** What the static-content origin serves. */
  contentFolder: string;
}

export const defaultSettings: WebServiceSettings = {
  waiting: [],
  contentFolder: fileURLToPath(new URL("static-content/files", import.meta.url)),
};
