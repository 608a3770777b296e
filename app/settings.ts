/**
 * Every setting of the application's page. A build takes them from its environment; left out, they
 * suit the services that `npm start` runs on this machine.
 */
const {
  VITE_SERVICE_URL,
  VITE_SERVICE_TIMEOUT,
  VITE_STORAGE_URL,
  VITE_CONTENT_URL,
  VITE_TEXT_PACK_FOLDER,
  VITE_TEXT_PACK_HOSTS,
  VITE_CLOCK_SYNC_URL,
  VITE_DECODER_URL,
  VITE_LOG_COLLECTOR_URL,
  VITE_SECRET_QUERY_NAMES,
  VITE_WEBSITE_URL,
  VITE_INTERNATIONAL_SITE_URL,
  VITE_SUPPORT_EMAIL,
  VITE_WECHAT_GROUP_URL,
  VITE_DISCORD_URL,
  VITE_X_URL,
  VITE_YOUTUBE_URL,
  VITE_TIKTOK_URL,
  VITE_REDBOOK_URL,
  VITE_GOOGLE_CLIENT_ID,
  VITE_GOOGLE_IDENTITY,
  VITE_GOOGLE_ID_TOKEN_BUTTON,
  VITE_WEIXIN_AUTH_URL,
  VITE_WEIXIN_CLIENT_ID,
}: Readonly<Record<string, string | undefined>> = import.meta.env;

const folder = (address: string) => (address.endsWith("/") ? address : `${address}/`);
const isOn = (setting: string | undefined) => setting === "true";

/** The router's base path; the same folder as `base` in vite.config.ts. */
export const DEFAULT_NEW_PATH = "/dashboard";

/** The maker's web service. */
export const SERVICE_URL = folder(VITE_SERVICE_URL ?? "http://localhost:7300/");
/** Milliseconds after which a call of the service is given up. */
export const SERVICE_TIMEOUT = Number(VITE_SERVICE_TIMEOUT ?? 60_000);
/** Object storage for uploads, which speaks the S3 protocol. */
export const STORAGE_URL = VITE_STORAGE_URL ?? `${SERVICE_URL}storage`;

/** The static-content network: pictures, media and newer texts. */
export const CONTENT_URL = folder(VITE_CONTENT_URL ?? "http://localhost:7301/");
/** Its folder of text packs, which ends in a project number and a pack id. */
export const TEXT_PACK_FOLDER = folder(VITE_TEXT_PACK_FOLDER ?? `${CONTENT_URL}texts/1001/lumora`);
/** Hosts that serve the same folder when the first one fails, separated by commas. */
export const TEXT_PACK_HOSTS = VITE_TEXT_PACK_HOSTS?.split(",") ?? [];

/** What decodes video that the browser can't. */
export const DECODER_URL = folder(VITE_DECODER_URL ?? `${CONTENT_URL}decoders/`);

/** Tells the streaming service's time; left out, the delay of live streams is not measured. */
export const CLOCK_SYNC_URL = VITE_CLOCK_SYNC_URL;

/**
 * Takes usage events and performance records; an empty text sends them nowhere. Only the service of this
 * machine is a collector too, so a build for another one needs it named.
 */
export const LOG_COLLECTOR_URL = collectorUrl();
function collectorUrl() {
  const address = VITE_LOG_COLLECTOR_URL ?? (VITE_SERVICE_URL === undefined ? SERVICE_URL : "");
  return address && folder(address);
}
/** Query values that open a file or name a person, as in signed addresses of files. No log holds them. */
export const SECRET_QUERY_NAMES = (
  VITE_SECRET_QUERY_NAMES ??
  "read,email,Signature,X-Amz-Signature,X-Amz-Credential,X-Amz-Security-Token"
).split(",");

/** The public website, with the privacy policy and the wait list. */
export const WEBSITE_URL = folder(VITE_WEBSITE_URL ?? SERVICE_URL);
/** This application on the international site, its base path included. Left out, it is this one. */
export const INTERNATIONAL_SITE_URL = folder(
  VITE_INTERNATIONAL_SITE_URL ?? `${globalThis.location?.origin ?? ""}${DEFAULT_NEW_PATH}`,
);
export const SUPPORT_EMAIL = VITE_SUPPORT_EMAIL ?? "support@lumora.example";

/** Where the product's users meet, and where it shows itself. */
export const COMMUNITY_LINKS = {
  /** Also what its QR code holds. */
  wechat: VITE_WECHAT_GROUP_URL ?? `${WEBSITE_URL}community/wechat`,
  discord: VITE_DISCORD_URL ?? `${WEBSITE_URL}community/discord`,
  x: VITE_X_URL ?? `${WEBSITE_URL}community/x`,
  youtube: VITE_YOUTUBE_URL ?? `${WEBSITE_URL}community/youtube`,
  tiktok: VITE_TIKTOK_URL ?? `${WEBSITE_URL}community/tiktok`,
  redbook: VITE_REDBOOK_URL ?? `${WEBSITE_URL}community/redbook`,
};

export const GOOGLE_AUTH_CLIENT_ID = VITE_GOOGLE_CLIENT_ID ?? "lumora-local";
/** Sign in by Google's identity services where their script is loaded, else by redirect. */
export const USE_GOOGLE_IDENTIFY_SERVICE = isOn(VITE_GOOGLE_IDENTITY);
/** Show Google's own button, which answers with an identity credential. */
export const LOGIN_GOOGLE_BY_ID_TOKEN = isOn(VITE_GOOGLE_ID_TOKEN_BUTTON);
/** WeChat's page with the code to scan. */
export const WEIXIN_AUTH_BASE_URL = VITE_WEIXIN_AUTH_URL ?? `${SERVICE_URL}connect/qrconnect`;
export const WEIXIN_AUTH_CLIENT_ID = VITE_WEIXIN_CLIENT_ID ?? "lumora-local";
