// The engine's decode plan as plain records. Its own objects are freed.

import type {
  EngineDecodeProject,
  EngineDecodeProjects,
  EngineDecodeTimeline,
  EngineVector,
} from "./abi.ts";
import type { DecodeProject, DecodeProjects } from "./plan.ts";
import type { WorkerDecodeTimeline } from "./protocol.ts";

export function readDecodeProjects(projects: EngineDecodeProjects): DecodeProjects {
  try {
    const templates = new Map<string, DecodeProject>();
    for (const key of takeItems(projects.templates.keys())) {
      const project = projects.templates.get(key);
      if (project) templates.set(key, readProject(project));
    }
    return { main: readProject(projects.main), templates };
  } finally {
    projects.delete();
  }
}

function readProject(project: EngineDecodeProject): DecodeProject {
  const { frameRate, videoAssets, videoMaterials, audioMaterials } = project;
  audioMaterials.delete();
  return {
    frameRate,
    videoAssets: takeItems(videoAssets).map((asset) => ({ ...asset })),
    videoMaterials: takeItems(videoMaterials).map((material) => ({ ...material })),
  };
}

export function readDecodeTimelines(
  timelines: EngineVector<EngineDecodeTimeline>,
): WorkerDecodeTimeline[] {
  return takeItems(timelines).map(({ assetsDecodeTimespan }) => ({
    assetsDecodeTimespan: takeItems(assetsDecodeTimespan).map((data) => ({ data })),
  }));
}

function takeItems<Item>(vector: EngineVector<Item>): Item[] {
  const items: Item[] = [];
  for (let index = 0; index < vector.size(); index++) {
    const item = vector.get(index);
    if (item !== undefined) items.push(item);
  }
  vector.delete();
  return items;
}
