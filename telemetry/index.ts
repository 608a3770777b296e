export { type CommonFields, type LoggedEvent, Sondrel } from "./sondrel.ts";
