import { useEffect, useRef, useState } from "react";
import { useLocation, useParams } from "react-router";
import { getAiToolsDefaultResource, needRefreshListAtom } from "#app";
import type { AiToolsResources } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { Button } from "#ui";
import { AI_TOOL_TABLE, type AiTool } from "./ai-tools.ts";
import { AiBackgroundForm } from "./forms/ai-background-form.tsx";
import { AiImageGenerationForm } from "./forms/ai-image-generation-form.tsx";
import { RemoveBackgroundForm } from "./forms/remove-background-form.tsx";
import { VirtualTryOnForm } from "./forms/virtual-try-on-form.tsx";
import { ToolHistoryPanel } from "./tool-history-panel.tsx";
import { ToolMenu } from "./tool-menu.tsx";
import { ToolResultPanel } from "./tool-result-panel.tsx";
import { type ToolFormHandle, type ToolTask, taskOfEntry } from "./tool-task.ts";

/** The sample that the form of a tool is filled from. */
type ChosenSample = { [Key in AiTool["sampleKey"]]?: AiToolsResources[Key][number] };
const noSample: ChosenSample = {};

/** A form for each of the AI tools, with its samples, its results and all that was made before. */
export function Tools() {
  const { t } = useTranslation();
  const { tool = "" } = useParams();
  const { pathname, search } = useLocation();
  const current = AI_TOOL_TABLE.find(({ id }) => id === tool);
  const [resources, setResources] = useState<AiToolsResources>();
  const [task, setTask] = useState<ToolTask | null>(null);
  const [isValid, setValid] = useState(false);
  const [isSubmitting, setSubmitting] = useState(false);
  const [sample, setSample] = useState(noSample);
  const [cancelSampleSelect, setCancelSampleSelect] = useState(-1);
  const form = useRef<ToolFormHandle>(null);

  useEffect(() => {
    getAiToolsDefaultResource().then(setResources, (error) =>
      console.error("Failed to fetch default resource:", error),
    );
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another address begins without a sample.
  useEffect(() => setSample(noSample), [pathname, search]);

  const generate = async () => {
    if (!form.current) return;
    setSubmitting(true);
    try {
      setTask(await form.current.submit());
      store.set(needRefreshListAtom, (last) => last + 1);
    } catch {
      // The form has told why.
    } finally {
      setSubmitting(false);
    }
  };
  const selectSample = (index: number) => {
    const chosen = current && resources?.[current.sampleKey][index];
    // A copy, so that a sample that is chosen again fills the form again.
    if (chosen) setSample({ [current.sampleKey]: { ...chosen } });
  };

  const common = { ref: form, onFormValidChange: setValid };
  return (
    <div className="flex h-full min-h-187 min-w-245 bg-background">
      <ToolMenu
        tools={AI_TOOL_TABLE}
        tool={tool}
        onIsNeedConfirm={() => form.current?.isNeedConfirm ?? false}
      />
      <section className="flex w-85 shrink-0 flex-col border-r bg-neutral-1">
        <h1 className="px-6 pt-5 pb-3 font-medium text-lg">{current && t(current.title)}</h1>
        <div className="flex min-h-0 flex-1 flex-col gap-5 overflow-y-auto px-6 py-1">
          {current?.id === "virtual-try-on" && (
            <VirtualTryOnForm
              {...common}
              defaultData={sample.sample_try_on ?? null}
              onToolTypeChange={() => {
                setSample(noSample);
                setCancelSampleSelect((last) => last - 1);
              }}
            />
          )}
          {current?.id === "ai-background" && (
            <AiBackgroundForm
              {...common}
              defaultData={sample.sample_replace_bg ?? null}
              backgroundPresets={resources?.bg_for_replace}
            />
          )}
          {current?.id === "remove-background" && (
            <RemoveBackgroundForm {...common} defaultData={sample.sample_image_matting ?? null} />
          )}
          {current?.id === "ai-image-generation" && (
            <AiImageGenerationForm {...common} defaultData={sample.flux2_ai_image ?? null} />
          )}
        </div>
        {/* Stays in sight where the window is lower than the page. */}
        <div className="sticky bottom-0 bg-neutral-1 p-6 pt-4">
          <Button
            variant="primary"
            size="lg"
            className="w-full"
            disabled={!current || !isValid}
            loading={isSubmitting}
            onClick={() => void generate()}
          >
            {t("Generate")}
          </Button>
        </div>
      </section>
      <div className="flex min-w-0 flex-1 overflow-y-auto">
        <ToolResultPanel
          task={task}
          sampleData={current && resources?.[current.sampleKey]}
          cancelSampleSelect={cancelSampleSelect}
          onSampleSelected={selectSample}
          onTaskNotFound={() => setTask(null)}
        />
      </div>
      <ToolHistoryPanel
        onItemClick={(entry) =>
          setTask((last) => (last?.taskId === entry.origin.task_id ? last : taskOfEntry(entry)))
        }
        onItemDeleted={(taskId) => setTask((last) => (last?.taskId === taskId ? null : last))}
      />
    </div>
  );
}
