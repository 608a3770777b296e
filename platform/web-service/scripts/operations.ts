import { z } from "zod";
import { type GeneratedScript, ProjectQueryAllItemType } from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import { describeFilm } from "../assets/describe-result.ts";
import { Refusal } from "../http/refusal.ts";
import { inJobStatus } from "../jobs/job-status.ts";
import type { Jobs } from "../jobs/jobs.ts";
import type { Stock } from "../materials/stock/stock.ts";
import type { Objects } from "../object-storage/objects.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import { digest } from "../records/digest.ts";
import type { OwnStyles } from "../records/own-styles.ts";
import { recommendAudiences } from "./audiences.ts";
import { describeExamples } from "./examples.ts";
import { hooks } from "./phrases.ts";
import { filmRequest, scriptRequest } from "./requests.ts";
import { builtInStyles, type Manner, readManner, type StyleText } from "./styles.ts";
import { writeScripts } from "./write-scripts.ts";

interface Areas {
  jobs: Jobs;
  assets: Assets;
  objects: Objects;
  stock: Stock;
  styles: OwnStyles<StyleText>;
}

const styleForm = z.object({ title: text, custom_content: text });
const productForm = z.object({ subject: text, details: text });

export function scriptOperations({ jobs, assets, objects, stock, styles }: Areas) {
  function mannerOf(account: string, styleId: string): Manner {
    const own = styles.of(account).find(({ id }) => id === styleId);
    return own ? readManner(own) : { hook: hooks.find((hook) => hook === styleId) };
  }

  return {
    getScriptConfigExample: (call) => describeExamples(stock, call.origin),

    getTargetAudience: taking(productForm, ({ subject, details }) =>
      recommendAudiences(`${subject}\n${details}`),
    ),

    getScriptStyleList(call) {
      const account = call.account().id;
      const own = styles.of(account).map((style) => ({
        ...style,
        id: String(style.id),
        user_id: account,
      }));
      return [...builtInStyles, ...own];
    },

    addScriptStyle: taking(styleForm, (style, call) => {
      styles.add(call.account().id, [style]);
    }),

    updateScriptStyle: taking(styleForm, (style, call) => {
      if (!styles.update(call.account().id, [{ ...style, id: call.path.id }])) {
        throw new Refusal("NOT_FOUND", "The script style does not exist", 404);
      }
    }),

    deleteScriptStyle(call) {
      styles.delete(call.account().id, [call.path.id]);
    },

    generateScript: taking(scriptRequest, (order, call) => {
      const { subject, details, target_audience: audience, language, duration } = order;
      const brief = {
        subject,
        details,
        audience,
        duration,
        language: language === "auto" ? undefined : language,
        manner: mannerOf(call.account().id, order.style_id),
      };
      return writeScripts(brief, order.script_cnt).map(
        (written, index): GeneratedScript => ({
          script: written.text,
          title: written.title,
          video_title: `${subject} ${index + 1}`,
          language_code: written.language,
          description: written.description,
          // The same for all scripts over the same materials.
          content_understand_id: digest(...order.file_list),
        }),
      );
    }),

    submitScriptToVideo: taking(filmRequest, (sent, call) => {
      const account = call.account().id;
      const { aspect_ratio: ratio, files, script_items: items } = sent;
      const scripts = items.map(({ script, language_code, ...rest }) => ({
        ...rest,
        text: script,
        language: language_code,
      }));
      const materials = files.map(({ file_bs_key }) => file_bs_key);
      const task_id = jobs.start("scriptFilms", account, { scripts, materials, ratio });
      const type = ProjectQueryAllItemType.SCRIPT_TO_VIDEO;
      assets.add({ task_id, account, type, name: scripts[0]?.title ?? "" });
      return { project_id: task_id };
    }),

    getJobStatus(call) {
      const asset = assets.get(call.account().id, call.path.jobId);
      const progress = assets.progressOf(asset);
      const addressOf = (key: string) => objects.addressOf(key, call.origin);
      const films = progress.result?.films?.map((film) => describeFilm(film, addressOf));
      return { ...inJobStatus(progress), script_results: films };
    },
  } satisfies Partial<Handlers>;
}
