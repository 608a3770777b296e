import type { KernelContext } from "../../context/kernel-context.ts";
import { MseManager } from "./mse-manager.ts";

/** Gives the media element a media source, and another one for each stream. */
export class ElementFeed {
  constructor(private readonly context: KernelContext) {}

  /** One that nothing has been said to yet can be used again. */
  renew(): void {
    const { context } = this;
    const { config, evt, logger, stat, timer, video } = context;
    if (context.mse?.isUnused === false || video.error) {
      logger.i("kernel-base-mse", "rebuild mse");
      this.drop();
    }
    if (context.mse) {
      context.mse.clean();
      return;
    }
    const mse = new MseManager(config, stat, logger, evt, timer);
    mse.attach(video);
    context.mse = mse;
    if (context.isLiveShiftVesk2) mse.updateDuration(context.getLiveShiftVesk2Duration());
  }

  /** The element forgets the stream too. */
  end(): void {
    const { video } = this.context;
    this.drop();
    if (!video.getAttribute("src")) return;
    video.removeAttribute("src");
    video.load();
  }

  private drop(): void {
    this.context.mse?.destroy();
    this.context.mse = undefined;
  }
}
