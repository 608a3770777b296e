/** Paths of the pages, relative to the router's base path. */
export const DEFAULT_INDEX = "/";
export const homePath = "/";
export const assetsPath = "/asset";
export const smartingSlicingPath = "/process/long-to-short";
export const marketingVideoPath = "/process/script-to-video";
export const loginPath = "/login";
export const registerPath = "/register";
export const resetPasswordPath = "/reset-password";
export const waitListPath = "/wait-list";
