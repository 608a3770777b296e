import type { LineState } from "#testing";

/**
 * A way to the media server of its own, whose quality changes while a film plays. Relative addresses
 * in playlists keep to it, and the browser's limit of connections to one host counts for it alone.
 */
export class NetworkLine {
  private readonly name = `line-${Math.random().toString(36).slice(2)}`;

  constructor(private readonly server: string) {}

  address(path: string): string {
    const url = new URL(path, this.server);
    url.hostname = `${this.name}.localhost`;
    return url.href;
  }

  async change(state: LineState): Promise<void> {
    await fetch(new URL(`lines/${this.name}`, this.server), {
      method: "POST",
      body: JSON.stringify(state),
    });
  }

  /** Answers when the line is back. */
  async breakFor(
    ms: number,
    state: LineState = { isDown: true },
    after: LineState = {},
  ): Promise<void> {
    await this.change(state);
    await new Promise((resolve) => setTimeout(resolve, ms));
    await this.change(after);
  }
}
