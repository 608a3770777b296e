/** Where a list of the library's entries stands. */
export const AssetListType = {
  /** On the home page: the newest ones. */
  RECENT: "RECENT",
  /** On the asset page: all of them, with filters. */
  ASSETS: "ASSETS",
  /** Beside the AI tools: what they made, to choose from. */
  AI_TOOLS: "AI_TOOLS",
} as const;
export type AssetListType = (typeof AssetListType)[keyof typeof AssetListType];
