import { useEffect, useRef, useState } from "react";
import { generateScript, reporter, submitScriptToVideo, toast } from "#app";
import type { GeneratedScript } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, cn } from "#ui";
import { StepIndicator } from "../wizard/step-indicator.tsx";
import type { WizardProps } from "../wizard/wizard.ts";
import { WizardFooter } from "../wizard/wizard-footer.tsx";
import { ScriptCards } from "./cards/script-cards.tsx";
import { filmRequest, scriptRequest } from "./film-requests.ts";
import type { ScriptConfigValues } from "./form/config-values.ts";
import { ScriptConfigForm, type ScriptConfigFormHandle } from "./form/script-config-form.tsx";
import { SCRIPT_MAX_LENGTH, SCRIPT_MIN_LENGTH } from "./form/script-config-schema.ts";
import { ScriptVideoProgress } from "./script-video-progress.tsx";

/** What was written for a form, and what the user makes of it. */
interface Scripts {
  config: ScriptConfigValues;
  /** Nothing while the service writes. */
  written?: GeneratedScript[];
  /** The current text of each. */
  texts: string[];
  /** Indexes, in the order in which they were selected. */
  selected: number[];
}

/** Leads from materials and a brief to scripts, and from these to films. */
export function ScriptToVideoWizard({ layout, onStyleShow, onNeedBackConfirm }: WizardProps) {
  const { t } = useTranslation();
  const [step, setStep] = useState(1);
  const [sessionId] = useState(() => crypto.randomUUID());
  const form = useRef<ScriptConfigFormHandle>(null);
  const [isComplete, setComplete] = useState(false);
  const [hasMaterials, setHasMaterials] = useState(false);
  const [scripts, setScripts] = useState<Scripts>();
  const [isSubmitting, setSubmitting] = useState(false);
  const [jobId, setJobId] = useState<string>();

  const needsConfirmation = step < 3 && hasMaterials;
  useEffect(() => onNeedBackConfirm(needsConfirmation), [onNeedBackConfirm, needsConfirmation]);

  const writeScripts = async () => {
    const config = await form.current?.submit().catch(() => undefined);
    // The form says what is wrong.
    if (!config) return;
    reporter.onVoruzFirstNext();
    setScripts({ config, texts: [], selected: [] });
    setStep(2);
    try {
      const written = await generateScript(scriptRequest(config));
      const texts = written.map(({ script }) => script);
      setScripts({ config, written, texts, selected: [...written.keys()] });
    } catch (error) {
      console.error("No scripts were written", error);
      toast.error(t("generate script failed"));
      setStep(1);
    }
  };

  const makeFilms = async ({ config, written = [], texts, selected }: Scripts) => {
    const chosen = selected.flatMap((index) => {
      const script = written[index];
      return script ? { script, text: texts[index] ?? "" } : [];
    });
    if (chosen.length === 0) {
      toast.info(t("Please select at least one script"));
      return;
    }
    if (chosen.some(({ text }) => text.length < SCRIPT_MIN_LENGTH)) {
      toast.info(t("The script is too short. Please reselect."));
      return;
    }
    setSubmitting(true);
    reporter.onVoruzSecondNext();
    try {
      const { project_id } = await submitScriptToVideo(filmRequest(config, chosen));
      setJobId(project_id);
      setStep(3);
    } catch (error) {
      console.error("No films are made", error);
      toast.error(t("submit script to video task failed"));
    }
    setSubmitting(false);
  };

  const page = "relative min-h-0 flex-1 overflow-y-auto px-8 pb-8";
  return (
    <div className="flex h-full flex-col">
      <StepIndicator
        steps={[
          { id: 1, title: t("Configuration") },
          { id: 2, title: t("Choose script") },
          { id: 3, title: t("Video preview") },
        ]}
        currentStep={step}
        className="mx-auto max-w-216 shrink-0 px-8 py-6"
      />
      {/* Stays while it is hidden, with what was typed and what is being uploaded. */}
      <div className={cn(page, step !== 1 && "hidden")}>
        <ScriptConfigForm
          ref={form}
          sessionId={sessionId}
          onEnableSubmitChange={setComplete}
          onAssetsChange={setHasMaterials}
        />
      </div>
      {step === 2 && (
        <div className={page}>
          <ScriptCards
            scripts={scripts?.written}
            maxScriptLength={SCRIPT_MAX_LENGTH}
            onScriptChange={(text, index) =>
              setScripts((last) => last && { ...last, texts: last.texts.with(index, text) })
            }
            onSelectedIndexChange={(selected) =>
              setScripts((last) => last && { ...last, selected })
            }
          />
        </div>
      )}
      {jobId && (
        <ScriptVideoProgress jobId={jobId} layout={layout} onFinished={() => onStyleShow(true)} />
      )}
      {step === 1 && (
        <WizardFooter>
          <Button
            variant="primary"
            size="lg"
            disabled={!isComplete}
            onClick={() => void writeScripts()}
          >
            {t("Next")}
          </Button>
        </WizardFooter>
      )}
      {step === 2 && scripts?.written && !isSubmitting && (
        <WizardFooter>
          <Button size="lg" onClick={() => setStep(1)}>
            {t("Back")}
          </Button>
          <Button
            variant="primary"
            size="lg"
            disabled={scripts.selected.length === 0}
            onClick={() => void makeFilms(scripts)}
          >
            {t("Generate")}
          </Button>
        </WizardFooter>
      )}
    </div>
  );
}
