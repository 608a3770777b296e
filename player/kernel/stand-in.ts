import type { LiveShiftType } from "#player/base";

export interface PlayerConfiguration {
  /** Address of the source. */
  src: string;
  /** False keeps the times that a playlist states instead of those inside its fragments. */
  adjustFragTime?: boolean;
  liveShiftType?: LiveShiftType;
}

/** Plays a remote source through a media element. */
export class VeskPlayerKernel {
  constructor(
    private readonly element: HTMLMediaElement,
    private readonly configuration: PlayerConfiguration,
  ) {}

  load(): void {
    this.element.src = this.configuration.src;
  }

  destroy(): void {
    this.element.removeAttribute("src");
    this.element.load();
  }
}
