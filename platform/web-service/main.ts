/** Starts the service alone: `node --import tsx platform/web-service/main.ts` */
import { FolderUnusable } from "./data-folder.ts";
import { startWebService } from "./web-service.ts";

const {
  LUMORA_SERVICE_PORT: port,
  LUMORA_STATIC_PORT: staticPort,
  LUMORA_SERVICE_DATA: dataFolder = ".data/web-service",
  /** Comma-separated addresses and "@domain" entries. */
  LUMORA_ADMITTED: admitted,
  /** Comma-separated origins of a development server or a browser page. */
  LUMORA_PAGE_ORIGINS: pageOrigins,
} = process.env;

const listed = (setting?: string) => (setting ? setting.toLowerCase().split(/[\s,]+/) : undefined);

const service = await startWebService({
  port: port ? Number(port) : undefined,
  staticPort: staticPort ? Number(staticPort) : undefined,
  dataFolder,
  settings: { admitted: listed(admitted), pageOrigins: listed(pageOrigins) },
}).catch((error) => {
  console.error(error instanceof FolderUnusable ? error.message : error);
  process.exit(1);
});
console.log(`Web service     ${service.address}
Static content  ${service.staticAddress}
Mails           ${service.outboxFolder}`);

for (const signal of ["SIGINT", "SIGTERM"]) {
  // By then the next service may have the folder, and nothing must be written there any more.
  process.once(signal, () => void service.close().finally(() => process.exit()));
}
