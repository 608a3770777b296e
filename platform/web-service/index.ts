export { startWebService, type WebService } from "./web-service.ts";
