export { FolderInUse, FolderUnusable } from "./data-folder.ts";
export { startWebService, type WebService } from "./web-service.ts";
