import { fillTelemetrySettings, Sondrel, splitPageAddress, Vantrel } from "#telemetry";
import { LOG_COLLECTOR_URL, SECRET_QUERY_NAMES } from "../settings.ts";

const PRODUCT = "lumora";
/** In a hidden window nothing is painted. */
const LONGEST_WAIT_FOR_PAINT = 2000;

let logger: Sondrel | undefined;
let monitor: Vantrel | undefined;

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
  const started = new Sondrel({ env: "production" }, { product_name: PRODUCT });
  globalThis.navigation?.addEventListener("currententrychange", () => followPage(started));
  return started;
}

/** The page changes without a reload. Other query values are still the same page. */
function followPage(logger: Sondrel): void {
  // This plugin does the same, once it has reported the page that was left.
  if (logger.plugins.has("autoPV")) return;
  if (splitPageAddress().page === logger.currentUrlPackage.page) return;
  logger.updateReferUrlPackage();
  logger.updateCurrentUrlPackage();
}

/** Starts the performance monitor once the page shows itself, which it must not hold up. */
export function startMonitor(): void {
  if (!LOG_COLLECTOR_URL) return;
  const start = () => {
    // The logger first: when the page is left, what the monitor still has must find it ready.
    const sondrel = eventLogger();
    monitor ??= new Vantrel({ projectId: PRODUCT, sondrel });
  };
  setTimeout(start, LONGEST_WAIT_FOR_PAINT);
  requestAnimationFrame(() => requestAnimationFrame(start));
}

/** Later events carry this user; an empty text stands for none. */
export function nameUser(user: string): void {
  const logger = eventLogger();
  const former = logger?.commonPackage.identity_package.user_id;
  if (!logger || (former ?? "") === user) return;
  // What the former user did must not leave in another's name.
  if (former) {
    monitor?.core.flush();
    logger.flush();
  }
  logger.updateCommonPackage({ user_id: user });
}
