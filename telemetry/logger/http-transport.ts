import { telemetrySettings } from "../settings.ts";
import { getDeviceId } from "../shared/identity.ts";
import { monitorUrlBeside, prependLogQuery, resolveCollectorUrl } from "./addresses.ts";
import { announceCaptureLink, resolveDebugCaptureUrl, sendCaptureHandshake } from "./capture.ts";
import { LOGGER_VERSION, type WebCommonPackage } from "./common-package.ts";
import { type Gzipper, requestCompression } from "./compression.ts";
import type { LogConfig } from "./log-config.ts";
import type { Completion, LogPackage } from "./log-package.ts";
import { ResponseSampling } from "./response-sampling.ts";
import { deliver, maskPackage } from "./send.ts";
import { LogTransport } from "./transport.ts";

/** Sends packages to the log collectors over HTTP. */
export class HttpLogTransport extends LogTransport {
  /** Set by the compression script when it has run. */
  static Gzipper?: Gzipper;

  readonly enableAsyncGzip: boolean;
  readonly #sampling: ResponseSampling;

  constructor(config: LogConfig, commonPackage: WebCommonPackage) {
    super(config, commonPackage);
    this.#sampling = new ResponseSampling(commonPackage);
    const isCaptured = this.#chooseAddresses();

    const { env = "production", disableCompress, isBridge } = config;
    const mayCompress = !disableCompress && !this.isV2 && !isBridge && !isCaptured;
    this.enableAsyncGzip = mayCompress && env === "production" && requestCompression();

    const { product_name, product } = commonPackage.app_package;
    const query = `v=${LOGGER_VERSION}&qpn=${product_name || product}`;
    this.vantrelUrl = prependLogQuery(this.vantrelUrl || monitorUrlBeside(this.url), query);
    this.url = prependLogQuery(this.url, query);
  }

  /** Answers whether the logs go to a capture server. */
  #chooseAddresses(): boolean {
    const { isV2, config } = this;
    const { env = "production", logger } = config;
    const captureUrl = resolveDebugCaptureUrl(isV2);
    if (captureUrl) {
      this.url = captureUrl;
      this.isDebug = true;
      return true;
    }
    if (logger || env === "logger" || env === "logger-oversea") {
      this.url = this.#startCapture(env === "logger-oversea");
      this.isDebug = true;
      return true;
    }
    if (/^(https?:)?\/\//.test(env)) {
      this.url = env;
      return false;
    }
    this.isDebug = env !== "production";
    this.url = resolveCollectorUrl(env, false, isV2);
    this.vantrelUrl = resolveCollectorUrl(env, true, isV2);
    return false;
  }

  #startCapture(isOversea: boolean): string {
    const { captureServer, overseaCaptureServer } = telemetrySettings;
    const host = isOversea ? overseaCaptureServer : captureServer;
    if (!host) return "";
    const id = String(this.commonPackage.identity_package.device_id || getDeviceId());
    sendCaptureHandshake(`${host}/rest/${id}`);
    const base = announceCaptureLink(host, `${host}/rest`, id);
    return resolveCollectorUrl(base, false, this.isV2);
  }

  protected override sendLog(logPackage: LogPackage, completion?: Completion): void {
    // Without a collector it is as if the collector had paused this page for good.
    if (!logPackage.url || (!this.isV2 && this.#sampling.isPaused)) return;
    const gzipper = HttpLogTransport.Gzipper;
    if (!this.drained && this.enableAsyncGzip && gzipper)
      void this.#sendCompressed(gzipper, logPackage, completion);
    else this.#sendPlain(logPackage, completion);
  }

  /** Throws at the caller when the package can't be written as text. */
  #sendPlain(logPackage: LogPackage, completion?: Completion): void {
    const { forceSendBeacon } = this.config;
    void deliver({ ...logPackage, forceSendBeacon }, completion).then((outcome) => {
      if (!outcome.isRefused) this.#sampling.hear(outcome.response);
    });
  }

  async #sendCompressed(gzipper: Gzipper, logPackage: LogPackage, completion?: Completion) {
    let isSettled = false;
    const settle = (next: () => void) => {
      if (!isSettled) next();
      isSettled = true;
    };
    const sendPlain = () => settle(() => this.#sendPlain(logPackage, completion));
    try {
      const answer = await gzipper.sendData(maskPackage(logPackage), sendPlain);
      this.#sampling.hear(answer);
      if (answer) settle(() => completion?.());
      else sendPlain();
    } catch {
      sendPlain();
    }
  }
}
