type InLanguages<Field extends string> = {
  readonly [Name in `${Field}_${string}`]?: string;
};

/** Each field once per language code ("prompt_en", "prompt_pt-BR"); "en" is always there. */
export type CampaignExample = InLanguages<"prompt" | "thumbnail_url" | "result_url">;

export interface CampaignExamples {
  spring_festival: CampaignExample[];
  valentine: CampaignExample[];
}

export interface TextToVideoRequest {
  source: "CNY" | "VALENTINE";
  prompt: string;
  product_ratio: "16:9";
  title: string;
}

export interface OmniTaskAnswer {
  /** Any other word than "succeed" and "failed" means running. */
  task_status: string;
  data?: { task_result?: { images?: { url: string }[]; videos?: { url: string }[] } };
}
