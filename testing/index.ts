// What tests in Node share. Tests that run in a browser import "#testing/browser".
export { SECOND_COLOURS, secondOfColour } from "./colours.ts";
export { type Faults, withFaults } from "./faults.ts";
export { makeClip, makeMedia } from "./media-maker.ts";
export { type LoggedRequest, type MediaServer, startMediaServer } from "./media-server.ts";
export { openSourcePage } from "./open-source-page.ts";
