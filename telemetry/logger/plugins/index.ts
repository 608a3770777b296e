export { AutoPV, type AutoPVFilter } from "./auto-pv.ts";
export { TimingMonitor, type TimingOptions } from "./timing-monitor.ts";
