import type { z } from "zod";
import { DurationPreset, LanguageOptions, ProportionOptions } from "#app";
import type { ScriptConfigExample } from "#app/contract";
import type { Material } from "../materials/read-material.ts";
import type { scriptConfigSchema } from "./script-config-schema.ts";

/** What a script is written from, and how its video is made. */
export type ScriptConfigValues = z.infer<typeof scriptConfigSchema>;

export const emptyConfig: ScriptConfigValues = {
  assets: [],
  subject: "",
  details: "",
  targetAudience: "",
  scriptStyle: "auto",
  aspectRatio: ProportionOptions[0].value,
  videoLength: DurationPreset.MEDIUM,
  language: LanguageOptions[0].value,
  aiPackaging: false,
};

/** The values of a sample. Its materials go to the uploader, which selects them. */
export function configOfSample(sample: ScriptConfigExample): ScriptConfigValues {
  const { subject, details, aspect_ratio, language } = sample;
  const ratio = ProportionOptions.find(({ value }) => value === aspect_ratio);
  return {
    assets: [],
    subject,
    details,
    language,
    targetAudience: sample.target_audience.join(", "),
    scriptStyle: sample.style_id,
    aspectRatio: ratio?.value ?? emptyConfig.aspectRatio,
    videoLength: String(sample.duration),
    aiPackaging: sample.use_intelligent_pack,
  };
}

export function materialsOfSample({ assets }: ScriptConfigExample): Material[] {
  return assets.map(({ key, url, type, name }) => ({
    id: key,
    key,
    url,
    type,
    name,
    originName: name,
    status: "completed",
    progress: 100,
    checked: true,
    thumbnail: type === "video" ? undefined : url,
  }));
}

/** Whether everything is filled in that a script needs. Lengths and counts don't matter yet. */
export function isConfigComplete({ targetAudience, ...required }: ScriptConfigValues): boolean {
  return Object.values(required).every((value) => {
    if (Array.isArray(value)) return value.length > 0;
    return typeof value === "boolean" || value.trim() !== "";
  });
}
