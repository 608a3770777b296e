import "./theme.css";

export { cn } from "./cn.ts";
