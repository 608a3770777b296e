// What tests in Node share. Tests that run in a browser import "#testing/browser".

export { TestControl } from "../platform/web-service/test-control.ts";
export { Aims, median } from "./aims.ts";
export { secondOfColour } from "./colours.ts";
export { withFaults } from "./faults.ts";
export { makePlaylist } from "./hls-maker.ts";
export type { LineState } from "./lines.ts";
export { liveFolder } from "./live-hls.ts";
export { makeClip, makeMedia } from "./media-maker.ts";
export { type MediaServer, startMediaServer } from "./media-server.ts";
export { openSourcePage } from "./open-source-page.ts";
export { readFrames, readSamples, readStreams } from "./read-film.ts";
export { addSampleProject } from "./sample-project.ts";
export { SPOKEN_WORDS } from "./spoken-film.ts";
