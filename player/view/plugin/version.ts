/** Of all plugins, for the log. */
export const PLUGIN_VERSION = "1.1.0-alpha.0";
