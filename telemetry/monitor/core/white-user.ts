import { telemetrySettings } from "../../settings.ts";
import { isRecord } from "../../shared/records.ts";

export const WHITE_USER_PATH = "/dp/platform/da/vantrel/api/uid/";

/** Where to ask whether all records of a user are kept; nothing where no service is set. */
export function whiteUserAddress(environment = "production", user: unknown): string | undefined {
  const { whiteUserService, overseaWhiteUserService, whiteUserToken } = telemetrySettings;
  const service = environment === "oversea" ? overseaWhiteUserService : whiteUserService;
  if (!service || !whiteUserToken || !user) return undefined;
  return `${service}${WHITE_USER_PATH}${whiteUserToken}?uid=${encodeURIComponent(String(user))}`;
}

/** Rejects when there is no answer that can be read. */
export async function askWhiteUser(address: string): Promise<boolean> {
  const answer: unknown = await (await fetch(address)).json();
  return isRecord(answer) && answer.code === 0 && answer.data === true;
}
