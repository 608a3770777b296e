import * as addresses from "./addresses.ts";
import * as numbers from "./numbers.ts";
import * as ranges from "./ranges.ts";
import { isSafari } from "./web-view.ts";

/** The kernel's small helpers under one name. */
export const Utility = { isSafari, ...numbers, ...ranges, ...addresses };
