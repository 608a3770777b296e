import type { GeneratedScript, ScriptRequest, ScriptToVideoRequest } from "#app/contract";
import type { ScriptConfigValues } from "./form/config-values.ts";
import type { Material } from "./materials/read-material.ts";

const SCRIPT_COUNT = 4;

/** Files from a sample were uploaded by nobody. */
const projectOf = (materials: readonly Material[]) =>
  materials.find(({ businessId }) => businessId)?.businessId ?? "";
const keyOf = ({ key = "" }: Material) => key;

/** Asks for scripts. */
export function scriptRequest(values: ScriptConfigValues): ScriptRequest {
  const { assets, subject, details, language, scriptStyle, videoLength } = values;
  return {
    subject,
    details,
    language,
    project_id: projectOf(assets),
    style_id: scriptStyle,
    file_list: assets.map(keyOf),
    target_audience: values.targetAudience ?? "",
    duration: Number.parseInt(videoLength, 10),
    script_cnt: SCRIPT_COUNT,
  };
}

/** A script with the text that its card has now. */
interface EditedScript {
  script: GeneratedScript;
  text: string;
}

/** Asks for a film of each script. */
export function filmRequest(
  { assets, aspectRatio, aiPackaging }: ScriptConfigValues,
  scripts: readonly EditedScript[],
): ScriptToVideoRequest {
  return {
    project_id: projectOf(assets),
    aspect_ratio: aspectRatio,
    use_intelligent_pack: aiPackaging,
    files: assets.map((material) => ({
      file_bs_key: keyOf(material),
      duration: material.duration ?? 0,
    })),
    script_items: scripts.map(({ script, text }) => ({
      title: script.video_title,
      script: text,
      language_code: script.language_code,
      description: script.description,
      content_understand_id: script.content_understand_id,
    })),
  };
}
