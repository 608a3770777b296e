export type { Mail } from "./accounts/outbox.ts";
export type { WebServiceSettings } from "./settings.ts";
export type { Controlled, LoggedRequest } from "./test-control.ts";
export { startWebService, type WebService, type WebServiceOptions } from "./web-service.ts";
