/** The hosts and marks of telemetry. All are unset: whoever starts it fills in what there is. */
interface TelemetrySettings {
  /** Base addresses of the log collectors, each with a slash at its end. */
  productionCollector?: string;
  overseaCollector?: string;
  /** Protocol 2 has collectors of its own; a page sends to one of them. */
  protocol2Collectors: readonly string[];

  /** Show logs as they come in, for a look at them while developing. Without a slash at the end. */
  captureServer?: string;
  overseaCaptureServer?: string;
  /** Where a switch in the page's address may send the logs; left out, to the capture servers. */
  captureHosts?: readonly string[];

  /** Without the digest of the expected script it isn't loaded. */
  compressionScript?: { address: string; integrity: string };

  /** What the user agents of the maker's own mobile applications contain. */
  hostAppMarkers: readonly string[];
  hostProducts: readonly { userAgent: RegExp; product: string }[];

  /** Names of query values that open a file or name a person: they leave the page masked. */
  secretQueryNames: readonly string[];

  /** Begins each console line of the monitor. */
  monitorPrefix: string;
  /** Takes the records of traced requests; neither it nor the older collector is itself recorded. */
  traceCollector?: string;
  olderCollector?: string;
  /** Knows the users whose records are all kept. Without a slash at the end. */
  whiteUserService?: string;
  overseaWhiteUserService?: string;
  whiteUserToken?: string;
}

export const telemetrySettings: TelemetrySettings = {
  protocol2Collectors: [],
  hostAppMarkers: [],
  hostProducts: [],
  secretQueryNames: [],
  monitorPrefix: "Vantrel:",
};

/** To be called before the first logger is made. */
export function fillTelemetrySettings(settings: Partial<TelemetrySettings>): void {
  Object.assign(telemetrySettings, settings);
}
