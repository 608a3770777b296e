import {
  createErrorRecord,
  type Destroyable,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  failureMessage,
  isRecord,
} from "#player/base";
import type { KernelContext } from "../../context/kernel-context.ts";
import { HttpLoader } from "../../net/http-loader.ts";
import type { ResponseBody } from "../../net/request.ts";
import { type RtcStats, RtcStatsParser } from "./rtc-stats.ts";

const TAG = "kernel-rtc";

const lostStates = ["disconnected", "failed", "closed"];

/** ms. */
export interface RtcTimeouts {
  signalling: number;
  signallingRetryDelay: number;
  /** From the answer until media can flow. */
  connection: number;
}

interface RtcConnectionEvents {
  onStream(stream: MediaStream): void;
  /** The other side has answered. */
  onAnswer(): void;
  /** Something went wrong, which may or may not end the connection. */
  onError(error: ErrorRecord): void;
  /** Nothing more will come. */
  onLost(reason: string): void;
}

/** One peer connection that only receives, negotiated by one request. Nothing is told after `destroy`. */
export class RtcConnection implements Destroyable {
  private readonly peer = new RTCPeerConnection();
  private readonly parser = new RtcStatsParser();
  private readonly listening = new AbortController();
  private request: HttpLoader | undefined;
  private timeout: number | undefined;
  /** The attempt that waits for the connection. */
  private settle: ((state: RTCPeerConnectionState) => void) | undefined;

  constructor(
    private readonly context: Pick<KernelContext, "logger" | "timer">,
    private readonly url: string,
    private readonly timeouts: RtcTimeouts,
    private readonly events: RtcConnectionEvents,
  ) {
    const { logger } = context;
    const { peer } = this;
    const { signal } = this.listening;
    peer.addEventListener("track", ({ streams }) => streams[0] && events.onStream(streams[0]), {
      signal,
    });
    peer.addEventListener("connectionstatechange", () => this.onState(peer.connectionState), {
      signal,
    });
    peer.addEventListener("icecandidateerror", () => this.onCandidateError(), { signal });
    for (const name of ["signalingState", "iceConnectionState", "iceGatheringState"] as const)
      peer.addEventListener(`${name.toLowerCase()}change`, () => logger.i(TAG, name, peer[name]), {
        signal,
      });
    peer.addTransceiver("audio", { direction: "recvonly" });
    peer.addTransceiver("video", { direction: "recvonly" });
  }

  get isConnected(): boolean {
    return this.peer.connectionState === "connected";
  }

  /** Fails with an error record. It never ends when the connection is destroyed before. */
  async connect(): Promise<void> {
    const offer = await this.attempt(
      async () => {
        const offer = await this.peer.createOffer();
        await this.peer.setLocalDescription(offer);
        return offer;
      },
      ErrorDetails.WEBRTC_OFFER_ERROR,
      "webrtc createoffer error",
    );
    this.context.logger.i(TAG, "offer", offer.sdp);
    const sdp = await this.askForAnswer(offer.sdp ?? "");
    this.events.onAnswer();
    this.context.logger.i(TAG, "answer", sdp);
    await this.attempt(
      () => this.peer.setRemoteDescription({ type: "answer", sdp }),
      ErrorDetails.WEBRTC_ANSWER_ERROR,
      "webrtc answer error",
    );
    await this.untilConnected();
  }

  async readStats(): Promise<RtcStats> {
    return this.parser.parse(await this.peer.getStats());
  }

  destroy(): void {
    this.listening.abort();
    this.request?.destroy();
    this.context.timer.removeTimeout(this.timeout);
    this.settle = undefined;
    this.peer.close();
  }

  private async attempt<Result>(
    step: () => Promise<Result>,
    details: ErrorDetails,
    reason: string,
  ): Promise<Result> {
    try {
      return await this.unlessDestroyed(step());
    } catch (failure) {
      const error = this.describe(details, `${reason} ${failureMessage(failure)}`);
      this.events.onError(error);
      throw error;
    }
  }

  /** What is under way when the connection is given up has no consequences. */
  private unlessDestroyed<Result>(step: Promise<Result>): Promise<Result> {
    const { signal } = this.listening;
    return new Promise((resolve, reject) => {
      step.then(
        (result) => !signal.aborted && resolve(result),
        (failure: unknown) => !signal.aborted && reject(failure),
      );
    });
  }

  private askForAnswer(sdp: string): Promise<string> {
    const { logger, timer } = this.context;
    const { signalling, signallingRetryDelay } = this.timeouts;
    const request = new HttpLoader(logger, timer);
    this.request = request;
    return new Promise((resolve, reject) => {
      const fail = (reason: string) => {
        const error = this.describe(ErrorDetails.RTC_SDP_LOAD_ERROR, reason);
        reject({ ...error, fatal: true });
      };
      request.load(
        {
          url: this.url,
          responseType: "text",
          progress: false,
          requestMethod: "POST",
          requestBody: JSON.stringify({ sdp }),
          headers: [{ header: "Content-type", value: "application/json" }],
        },
        {
          onEnd: (_, body) => {
            const answer = readAnswer(body);
            if (answer === undefined) fail("the answer has no sdp");
            else resolve(answer);
          },
          onError: (_, stats) => {
            logger.i(TAG, "loadSdp", stats);
            fail(stats.errMessage);
          },
        },
        {
          connectionTimeout: signalling,
          transmissionTimeout: 0,
          maxRetry: 0,
          retryDelay: signallingRetryDelay,
        },
      );
    });
  }

  private untilConnected(): Promise<void> {
    if (this.isConnected) return Promise.resolve();
    const { timer } = this.context;
    return new Promise((resolve, reject) => {
      this.timeout = timer.addTimeout(() => {
        this.settle = undefined;
        const { WEBRTC_CONNECT_TIMEOUT } = ErrorDetails;
        const error = this.describe(WEBRTC_CONNECT_TIMEOUT, "webrtc connect timeout");
        this.events.onError(error);
        reject(error);
      }, this.timeouts.connection);
      this.settle = (state) => {
        if (state !== "connected" && !lostStates.includes(state)) return;
        timer.removeTimeout(this.timeout);
        this.settle = undefined;
        if (state === "connected") resolve();
        else reject(this.describe(ErrorDetails.WEBRTC_CONNECT_FAILED, state));
      };
    });
  }

  private onState(state: RTCPeerConnectionState): void {
    this.context.logger.i(TAG, "pcConnectionStateChange", state);
    const { settle } = this;
    if (lostStates.includes(state)) {
      this.events.onError(this.describe(ErrorDetails.WEBRTC_DISCONNECTED_ERROR, state));
      if (!settle) this.events.onLost(`PeerConnection state is ${state}`);
    }
    settle?.(state);
  }

  private onCandidateError(): void {
    const { WEBRTC_ICE_CANDIDATE_ERROR } = ErrorDetails;
    this.context.logger.i(TAG, "iceCandidateError");
    this.events.onError(this.describe(WEBRTC_ICE_CANDIDATE_ERROR, this.peer.iceConnectionState));
    this.events.onLost("iceCandidateError");
  }

  private describe(details: ErrorDetails, reason: string): ErrorRecord {
    const { url } = this;
    return createErrorRecord(ErrorTypes.NETWORK_ERROR, details, reason, { fatal: false, url });
  }
}

function readAnswer(body: ResponseBody): string | undefined {
  if (typeof body !== "string") return undefined;
  try {
    const answer: unknown = JSON.parse(body);
    return isRecord(answer) && typeof answer.sdp === "string" ? answer.sdp : undefined;
  } catch {
    return undefined;
  }
}
