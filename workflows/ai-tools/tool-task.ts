import type { Ref } from "react";
import type { AssetEntry } from "../assets/asset-entries.ts";
import { AI_TOOL_TABLE, type ToolId } from "./ai-tools.ts";

/** A task that is followed to its pictures. */
export interface ToolTask {
  taskId: string;
  /** Also names the files that are saved. */
  taskName: string;
  /** Empty for a task that none of the tools makes. */
  type: ToolId | "";
  /** For a task that was chosen in the history. */
  history?: AssetEntry;
}

/** What the page asks of the form that it shows. */
export interface ToolFormHandle {
  /** Rejects when the form isn't complete and when the service refuses it, both shown by the form. */
  submit: () => Promise<ToolTask>;
  /** Whether leaving the page would lose what was entered. */
  readonly isNeedConfirm: boolean;
}

export interface ToolFormProps<Sample> {
  /** Fills the form. */
  defaultData: Sample | null;
  /** Gets whether the form can be submitted, from the start on. */
  onFormValidChange: (isValid: boolean) => void;
  ref: Ref<ToolFormHandle>;
}

export const taskOfEntry = (entry: AssetEntry): ToolTask => ({
  taskId: entry.origin.task_id,
  taskName: entry.origin.name,
  type: AI_TOOL_TABLE.find(({ itemType }) => itemType === entry.item.type)?.id ?? "",
  history: entry,
});
