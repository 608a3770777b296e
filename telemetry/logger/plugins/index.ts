export { AutoPV } from "./auto-pv.ts";
export { TimingMonitor } from "./timing-monitor.ts";
