import {
  type AssetRecord,
  LongToShortType,
  ProjectQueryAllItemType as RecordType,
} from "#app/contract";
import type { SourceText } from "#i18n";

/** Kinds of cards. */
export const AssetItemType = {
  DRAFT: "DRAFT",
  /** A film that was exported from a draft. */
  PROJECT_EXPORT: "PROJECT_EXPORT",
  AI_TOOLS_AI_IMAGE: "AI_TOOLS_AI_IMAGE",
  AI_TOOLS_AI_VIDEO: "AI_TOOLS_AI_VIDEO",
  AI_TOOLS_VIRTUAL_TRY_ON: "AI_TOOLS_VIRTUAL_TRY_ON",
  AI_TOOLS_REPLACE_BACKGROUND: "AI_TOOLS_REPLACE_BACKGROUND",
  AI_TOOLS_IMAGE_MATTING: "AI_TOOLS_IMAGE_MATTING",
  ASSET_SMART_SLICE: "ASSET_SMART_SLICE",
  ASSET_SCRIPT_VIDEO: "ASSET_SCRIPT_VIDEO",
} as const;
export type AssetItemType = (typeof AssetItemType)[keyof typeof AssetItemType];

export const AssetStatus = {
  FAILED: "FAILED",
  PROGRESSING: "PROGRESSING",
  COMPLETE: "COMPLETE",
} as const;
export type AssetStatus = (typeof AssetStatus)[keyof typeof AssetStatus];

export const AssetResultType = { IMAGE: "IMAGE", VIDEO: "VIDEO" } as const;
export type AssetResultType = (typeof AssetResultType)[keyof typeof AssetResultType];

/** What a card shows of an entry. */
export interface AssetItem {
  /** Tells the card from every other; also the id that the status calls take. */
  key: string;
  type: AssetItemType;
  status: AssetStatus;
  resultType: AssetResultType;
  title: string;
  cover?: string;
  videoUrl?: string;
  imageUrl?: string;
  /** In seconds. */
  duration?: number;
  /** Milliseconds since 1970. */
  time: number;
  /** Above 0: content review refused it. */
  risk_result?: number;
  error_code?: number;
  /** Whether it holds several results. */
  isFolder: boolean;
  /** The first results of a folder. */
  folderInfos: FolderInfo[];
  /** How many results a folder holds. */
  folderNumber?: number;
  /** Names the kind. */
  typeInfo?: { text: SourceText };
  /** Whether a click on the card opens something. */
  canClick: boolean;
  /** Whether the card has a menu. Otherwise the entry can only be deleted. */
  isShowMore: boolean;
  /** In the history of the AI tools: the entry clicked last. */
  isSelected?: boolean;
}

export interface FolderInfo {
  coverUrl?: string;
  videoUrl?: string;
}

interface Kind {
  type: AssetItemType;
  resultType: AssetResultType;
  name: SourceText;
  /** Whether an entry holds several results. */
  isFolder?: boolean;
  /** What the service calls it. */
  codes: readonly number[];
}

const kinds: readonly Kind[] = [
  { type: "DRAFT", resultType: "VIDEO", name: "Draft", codes: [RecordType.PROJECT_DRAFT] },
  {
    type: "PROJECT_EXPORT",
    resultType: "VIDEO",
    name: "Exported video",
    codes: [RecordType.PROJECT_EXPORT],
  },
  {
    type: "ASSET_SMART_SLICE",
    resultType: "VIDEO",
    name: "Long to short",
    isFolder: true,
    codes: Object.values(LongToShortType),
  },
  {
    type: "ASSET_SCRIPT_VIDEO",
    resultType: "VIDEO",
    name: "Marketing Video",
    isFolder: true,
    codes: [RecordType.SCRIPT_TO_VIDEO],
  },
  {
    type: "AI_TOOLS_AI_IMAGE",
    resultType: "IMAGE",
    name: "AI Image",
    codes: [
      RecordType.AI_TOOLS_MORWEN_IMAGE,
      RecordType.AI_TOOLS_AI_TEXT_IMAGE,
      RecordType.AI_TOOLS_AI_IMAGE_IMAGE,
    ],
  },
  {
    type: "AI_TOOLS_AI_VIDEO",
    resultType: "VIDEO",
    name: "AI Video",
    codes: [RecordType.AI_TOOLS_MORWEN_VIDEO, RecordType.AI_TOOLS_AI_VIDEO],
  },
  {
    type: "AI_TOOLS_VIRTUAL_TRY_ON",
    resultType: "IMAGE",
    name: "Virtual Try-on",
    codes: [RecordType.AI_TOOLS_VIRTUAL_TRY_ON],
  },
  {
    type: "AI_TOOLS_REPLACE_BACKGROUND",
    resultType: "IMAGE",
    name: "AI Background",
    codes: [RecordType.AI_TOOLS_REPLACE_BACKGROUND],
  },
  {
    type: "AI_TOOLS_IMAGE_MATTING",
    resultType: "IMAGE",
    name: "Remove Background",
    codes: [RecordType.AI_TOOLS_IMAGE_MATTING],
  },
];

/** Nothing for a record of a kind that the library doesn't know. */
export function toAssetItem(record: AssetRecord): AssetItem | undefined {
  const kind = kinds.find(({ codes }) => codes.includes(record.type));
  if (!kind) return undefined;
  const { type, resultType, name, isFolder = false } = kind;
  const { task_id, project_id, time, risk_result = 0, error_code, extra = {} } = record;
  const status = statusOf(record.status);
  const isDraft = type === AssetItemType.DRAFT;
  // The editor says itself what it can't show.
  const isOpen = status === AssetStatus.COMPLETE && (isDraft || !isWithheld(risk_result));
  const results = extra.long2short_results ?? extra.script_video_results ?? [];
  const [picture] = extra.design_ai_result?.design_ai_resource_items ?? [];
  return {
    type,
    status,
    resultType,
    time,
    risk_result,
    error_code,
    key: (isDraft && project_id) || task_id,
    title: record.name,
    cover: picture?.image_url_small ?? record.cover_url,
    videoUrl: record.url,
    imageUrl: picture?.image_url_big,
    duration: record.duration,
    isFolder,
    folderInfos: results.slice(0, 2).map(({ cover_url, url }) => ({
      coverUrl: cover_url,
      videoUrl: url,
    })),
    folderNumber: results.length,
    typeInfo: { text: name },
    canClick: isOpen,
    isShowMore: isOpen,
  };
}

/** Odd results of a review are about the whole content, even ones about a part of it. */
const isWithheld = (risk: number) => risk > 0 && risk % 2 === 1;

/** The states in which a job has ended; in any other one it runs. */
export const jobEnds: Readonly<Partial<Record<string, "success" | "failure">>> = {
  COMPLETE: "success",
  COMPLETED: "success",
  FAILED: "failure",
  NOT_EXIST: "failure",
  ERROR: "failure",
  TERMINATED: "failure",
};

function statusOf(status: string): AssetStatus {
  switch (jobEnds[status]) {
    case "success":
      return AssetStatus.COMPLETE;
    case "failure":
      return AssetStatus.FAILED;
    default:
      return AssetStatus.PROGRESSING;
  }
}
