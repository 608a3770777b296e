import { fillTelemetrySettings, Sondrel, splitPageAddress } from "#telemetry";
import { LOG_COLLECTOR_URL, SECRET_QUERY_NAMES } from "./settings.ts";

let logger: Sondrel | undefined;

/** The event logger, made on first use. There is none where nobody collects. */
export function eventLogger(): Sondrel | undefined {
  if (LOG_COLLECTOR_URL) logger ??= startLogger();
  return logger;
}

function startLogger(): Sondrel {
  fillTelemetrySettings({
    productionCollector: LOG_COLLECTOR_URL,
    secretQueryNames: SECRET_QUERY_NAMES,
  });
  const started = new Sondrel({ env: "production" }, { product_name: "lumora" });
  globalThis.navigation?.addEventListener("currententrychange", () => followPage(started));
  return started;
}

/** The page changes without a reload. Other query values are still the same page. */
function followPage(logger: Sondrel): void {
  if (splitPageAddress().page === logger.currentUrlPackage.page) return;
  logger.updateReferUrlPackage();
  logger.updateCurrentUrlPackage();
}

/** Later events carry this user; an empty text stands for none. */
export function nameUser(user: string): void {
  const logger = eventLogger();
  const former = logger?.commonPackage.identity_package.user_id;
  if (!logger || (former ?? "") === user) return;
  // What the former user did must not leave in another's name.
  if (former) logger.flush();
  logger.updateCommonPackage({ user_id: user });
}
