/** Starts the service alone: `node --import tsx platform/web-service/main.ts` */
import { startWebService } from "./web-service.ts";

const {
  LUMORA_SERVICE_PORT: port,
  LUMORA_STATIC_PORT: staticPort,
  LUMORA_SERVICE_DATA: dataFolder = ".data/web-service",
  /** Comma-separated addresses and "@domain" entries. */
  LUMORA_ADMITTED: admitted,
} = process.env;

const service = await startWebService({
  port: port ? Number(port) : undefined,
  staticPort: staticPort ? Number(staticPort) : undefined,
  dataFolder,
  settings: admitted ? { admitted: admitted.toLowerCase().split(/[\s,]+/) } : {},
});
console.log(`Web service     ${service.address}
Static content  ${service.staticAddress}
Mails           ${service.outboxFolder}`);

for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, () => void service.close());
