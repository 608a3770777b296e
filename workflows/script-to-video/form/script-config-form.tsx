import { zodResolver } from "@hookform/resolvers/zod";
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from "react";
import { useForm } from "react-hook-form";
import {
  DurationPreset,
  getTargetAudience,
  LanguageOptions,
  ProportionOptions,
  useErrorToast,
} from "#app";
import { useTranslation } from "#i18n";
import {
  Button,
  FormControl,
  FormField,
  FormLabel,
  FormMessage,
  Input,
  Switch,
  Textarea,
} from "#ui";
import { MaterialsUploader } from "../materials/materials-uploader.tsx";
import type { Material } from "../materials/read-material.ts";
import { ChoiceField } from "./choice-field.tsx";
import {
  configOfSample,
  emptyConfig,
  isConfigComplete,
  materialsOfSample,
  type ScriptConfigValues,
} from "./config-values.ts";
import { HelpedLabel } from "./helped-label.tsx";
import { scriptConfigSchema } from "./script-config-schema.ts";
import { ScriptStylePicker } from "./script-style-picker.tsx";
import { TargetAudienceInput } from "./target-audience-input.tsx";
import { useSamples } from "./use-samples.ts";

export interface ScriptConfigFormHandle {
  /** Resolves with valid values; else the fields say what is wrong, and it rejects with the errors. */
  submit: () => Promise<ScriptConfigValues>;
  reset: () => void;
}

interface ScriptConfigFormProps {
  /** Of the wizard that materials are uploaded for. */
  sessionId: string;
  /** Gets whether everything that is needed is filled in. */
  onEnableSubmitChange: (isComplete: boolean) => void;
  /** Gets whether any material is selected. */
  onAssetsChange: (hasMaterials: boolean) => void;
  ref: Ref<ScriptConfigFormHandle>;
}

/** Asks for the materials and the brief that scripts are written from. */
export function ScriptConfigForm({
  sessionId,
  onEnableSubmitChange,
  onAssetsChange,
  ref,
}: ScriptConfigFormProps) {
  const { t } = useTranslation();
  const showError = useErrorToast();
  const element = useRef<HTMLFormElement>(null);
  const form = useForm<ScriptConfigValues>({
    defaultValues: emptyConfig,
    resolver: zodResolver(scriptConfigSchema),
    shouldFocusError: false,
  });
  const { control, handleSubmit, subscribe } = form;
  const [sampleMaterials, setSampleMaterials] = useState<Material[]>([]);
  const [audiences, setAudiences] = useState<string[]>([]);

  const fill = (values: ScriptConfigValues, materials: Material[]) => {
    form.reset(values);
    setSampleMaterials(materials);
  };
  const { tryNext, isWaiting } = useSamples((sample) =>
    fill(configOfSample(sample), materialsOfSample(sample)),
  );

  const report = useEffectEvent((values: ScriptConfigValues) => {
    onEnableSubmitChange(isConfigComplete(values));
    onAssetsChange(values.assets.length > 0);
  });
  useEffect(
    () => subscribe({ formState: { values: true }, callback: ({ values }) => report(values) }),
    [subscribe],
  );

  useImperativeHandle(ref, () => ({
    submit: () =>
      new Promise((resolve, reject) => {
        void handleSubmit(resolve, (errors) => {
          requestAnimationFrame(() => {
            const invalid = element.current?.querySelector('[aria-invalid="true"]');
            invalid?.scrollIntoView({ behavior: "smooth", block: "center" });
          });
          reject(errors);
        })();
      }),
    reset: () => fill(emptyConfig, []),
  }));

  /** What was found missing before the form is submitted is looked at again when it changes. */
  const checkAgain = (name: "subject" | "details") => {
    if (form.getFieldState(name).invalid) void form.trigger(name);
  };
  const recommend = async () => {
    if (!(await form.trigger(["subject", "details"]))) return;
    const { subject, details } = form.getValues();
    await getTargetAudience({ subject, details }).then(setAudiences, showError);
  };

  return (
    <form
      ref={element}
      className="mx-auto flex w-full max-w-200 flex-col gap-6"
      onSubmit={(event) => event.preventDefault()}
    >
      <FormField
        control={control}
        name="assets"
        render={({ field, fieldState }) => (
          <>
            <div className="flex items-center justify-between">
              <FormLabel>{t("Materials")}</FormLabel>
              <Button
                type="button"
                variant="link"
                size="none"
                loading={isWaiting}
                onClick={() => void tryNext()}
              >
                {isWaiting ? t("Loading") : t("Try a sample")}
              </Button>
            </div>
            <FormControl>
              <MaterialsUploader
                sessionId={sessionId}
                initialFiles={sampleMaterials}
                invalid={fieldState.invalid}
                onFilesChange={field.onChange}
              />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <FormField
        control={control}
        name="subject"
        render={({ field }) => (
          <>
            <FormLabel>{t("Subject")}</FormLabel>
            <FormControl>
              <Input
                {...field}
                maxLength={100}
                showCount
                autoComplete="off"
                placeholder={t("Product name, video subject, etc")}
                onChange={(event) => {
                  field.onChange(event);
                  checkAgain("subject");
                }}
              />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <FormField
        control={control}
        name="details"
        render={({ field }) => (
          <>
            <FormLabel>{t("Details")}</FormLabel>
            <FormControl>
              <Textarea
                {...field}
                maxLength={3000}
                showCount
                className="h-50"
                placeholder={t("scriptToVideo.details.placeholder")}
                onChange={(event) => {
                  field.onChange(event);
                  checkAgain("details");
                }}
              />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <FormField
        control={control}
        name="targetAudience"
        render={({ field: { value = "", onChange } }) => (
          <>
            <FormLabel>{t("Target audience")}</FormLabel>
            <FormControl>
              <TargetAudienceInput
                tags={audiences}
                value={value}
                placeholder={t(
                  "Enter your target audience (e.g., students / stay-at-home moms), so AI can write scripts more accurately.",
                )}
                onChange={onChange}
                onRefreshTags={recommend}
              />
            </FormControl>
          </>
        )}
      />
      <FormField
        control={control}
        name="scriptStyle"
        render={({ field: { value, onChange } }) => (
          <>
            <FormLabel>{t("Script style")}</FormLabel>
            <FormControl>
              <ScriptStylePicker value={value} onValueChange={onChange} />
            </FormControl>
            <FormMessage />
          </>
        )}
      />
      <div className="grid grid-cols-4 gap-4">
        <ChoiceField
          control={control}
          name="aspectRatio"
          label={t("Aspect ratio")}
          help={t("Set the aspect ratio of the video to be generated.")}
          options={ProportionOptions}
        />
        <ChoiceField
          control={control}
          name="videoLength"
          label={t("Video length")}
          options={Object.values(DurationPreset).map((value) => ({ value, text: `${value}s` }))}
        />
        <ChoiceField
          control={control}
          name="language"
          label={t("Video language")}
          options={LanguageOptions}
        />
        <FormField
          control={control}
          name="aiPackaging"
          render={({ field: { value, onChange } }) => (
            <>
              <HelpedLabel
                text={t("AI packaging")}
                help={t(
                  "Intelligently add decorative text, sound effects and others to videos. The function is coming soon.",
                )}
              />
              <div className="flex h-10 items-center">
                <FormControl>
                  <Switch checked={value} onCheckedChange={onChange} />
                </FormControl>
              </div>
            </>
          )}
        />
      </div>
    </form>
  );
}
