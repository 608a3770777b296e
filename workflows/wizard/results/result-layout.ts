export type ResultLayout = "card" | "list";
