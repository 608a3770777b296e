/** The two ways to show a transcript: as running text to cut, and as one line for each caption. */
export const TranscriptViewMode = { transcript: "transcript", subtitle: "subtitle" } as const;
export type TranscriptViewMode = (typeof TranscriptViewMode)[keyof typeof TranscriptViewMode];
