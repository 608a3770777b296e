import { type ReactNode, useEffect, useState } from "react";
import { reporter, submitLongToShort, useErrorToast } from "#app";
import { type LongToShortResources, LongToShortType } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, ConfirmAlert, cn, QIconComponent } from "#ui";
import { StepIndicator } from "../wizard/step-indicator.tsx";
import type { WizardProps } from "../wizard/wizard.ts";
import { WizardFooter } from "../wizard/wizard-footer.tsx";
import { LongToShortPreview } from "./long-to-short-preview.tsx";
import { MaterialImportStep } from "./material/material-import-step.tsx";
import {
  isTooLong,
  type LongToShortConfig,
  longToShortRequest,
  startConfig,
  withInterval,
  withVideo,
} from "./options/long-to-short-config.ts";
import { LongToShortOptions } from "./options/long-to-short-options.tsx";
import { useResources } from "./use-resources.ts";

/** Leads from a long film to short ones. */
export function LongToShortWizard(props: WizardProps) {
  const { t } = useTranslation();
  const { resources, isLoading } = useResources();
  if (resources) return <Steps resources={resources} {...props} />;
  return (
    <div className="flex h-full items-center justify-center">
      {isLoading ? (
        <QIconComponent
          name="lumora_common_system_loading"
          size={32}
          aria-label={t("Loading")}
          className="animate-spin"
        />
      ) : (
        <p role="alert">{t("Resource loading failed. Please refresh the page and try again.")}</p>
      )}
    </div>
  );
}

interface StepsProps extends WizardProps {
  resources: LongToShortResources;
}

function Steps({ resources, layout, onStyleShow, onNeedBackConfirm }: StepsProps) {
  const { t } = useTranslation();
  const [sessionId] = useState(() => crypto.randomUUID());
  const [config, setConfig] = useState(() => startConfig(resources));
  const [step, setStep] = useState(1);
  // The user doesn't go on with a film that gives way to another.
  const [isSampleLoading, setSampleLoading] = useState(false);
  const [isSubmitting, setSubmitting] = useState(false);
  const [isAskingToShorten, setAskingToShorten] = useState(false);
  const [jobId, setJobId] = useState<string>();
  const showError = useErrorToast();

  const { videoData } = config;
  const canGoOn = step === 2 || (step === 1 && videoData !== undefined);
  useEffect(() => onNeedBackConfirm(canGoOn), [onNeedBackConfirm, canGoOn]);

  const submit = async () => {
    if (!videoData) return;
    reporter.onSmartClipSecondNext();
    if (isTooLong(config)) {
      setAskingToShorten(true);
      return;
    }
    setSubmitting(true);
    try {
      const { file_id } = await submitLongToShort(longToShortRequest(config, videoData));
      setJobId(file_id);
      setStep(3);
    } catch (error) {
      showError(error);
    }
    setSubmitting(false);
  };
  const goOn = () => {
    if (step === 2) {
      void submit();
      return;
    }
    reporter.onSmartClipFirstNext();
    setStep(2);
  };

  const change = (change: Partial<LongToShortConfig>) =>
    setConfig((last) => ({ ...last, ...change }));
  return (
    <div className="flex h-full flex-col">
      <StepIndicator
        steps={[
          { id: 1, title: t("Material import") },
          { id: 2, title: t("Configuration") },
          { id: 3, title: t("Video preview") },
        ]}
        currentStep={step}
        className="mx-auto max-w-216 shrink-0 px-8 py-6"
      />
      {step < 3 && (
        <>
          <Panel isShown={step === 1}>
            <MaterialImportStep
              sessionId={sessionId}
              config={config}
              resources={resources}
              onVideoData={(video, scene) => setConfig((last) => withVideo(last, video, scene))}
              isSampleLoading={isSampleLoading}
              onIsSampleLoading={setSampleLoading}
              onInterval={(interval) => setConfig((last) => withInterval(last, interval))}
              onScene={(scene) => change({ scene, userScene: scene })}
            />
          </Panel>
          <Panel isShown={step === 2}>
            <LongToShortOptions
              config={config}
              onChange={change}
              styles={resources.story_line_styles}
              clipOptions={resources.raw_clip_options}
            />
          </Panel>
          <WizardFooter>
            {step === 2 && (
              <Button size="lg" disabled={isSubmitting} onClick={() => setStep(1)}>
                {t("Back")}
              </Button>
            )}
            <Button
              variant="primary"
              size="lg"
              disabled={!canGoOn || isSampleLoading}
              loading={isSubmitting}
              onClick={goOn}
            >
              {t("Next")}
            </Button>
          </WizardFooter>
        </>
      )}
      {jobId && (
        <LongToShortPreview
          id={jobId}
          layout={layout}
          onResult={({ type }) => onStyleShow(type !== LongToShortType.NO_CLIPPING)}
        />
      )}
      <ConfirmAlert
        open={isAskingToShorten}
        desc={t(
          "The uploaded long video exceeds limits (>60 mins) and may affect final quality. Limited will be relaxed soon.",
        )}
        okText={t("Go to Adjust")}
        onCancel={() => setAskingToShorten(false)}
        onContinue={() => {
          setAskingToShorten(false);
          setStep(1);
        }}
      />
    </div>
  );
}

/** Stays while it is hidden, with what is being uploaded. */
function Panel({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  return (
    <div className={cn("min-h-0 flex-1 overflow-y-auto", !isShown && "hidden")}>
      <div className="mx-auto w-full max-w-216 px-8 pb-8">{children}</div>
    </div>
  );
}
