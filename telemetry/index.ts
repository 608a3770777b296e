export { type CommonFields, type LoggedEvent, Sondrel } from "./sondrel.ts";
export { Vantrel } from "./vantrel.ts";
