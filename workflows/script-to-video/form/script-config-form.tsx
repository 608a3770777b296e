import { zodResolver } from "@hookform/resolvers/zod";
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from "react";
import { useForm } from "react-hook-form";
import { useTranslation } from "#i18n";
import { Button, FormControl, FormField, FormLabel, FormMessage } from "#ui";
import { MaterialsUploader } from "../materials/materials-uploader.tsx";
import type { Material } from "../materials/read-material.ts";
import { BriefFields } from "./brief-fields.tsx";
import {
  configOfSample,
  emptyConfig,
  isConfigComplete,
  materialsOfSample,
  type ScriptConfigValues,
} from "./config-values.ts";
import { FilmOptions } from "./film-options.tsx";
import { scriptConfigSchema } from "./script-config-schema.ts";
import { ScriptStylePicker } from "./script-style-picker.tsx";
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
  const element = useRef<HTMLFormElement>(null);
  const form = useForm<ScriptConfigValues>({
    defaultValues: emptyConfig,
    resolver: zodResolver(scriptConfigSchema),
    shouldFocusError: false,
  });
  const { control, handleSubmit, subscribe } = form;
  const [sampleMaterials, setSampleMaterials] = useState<Material[]>([]);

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
      <BriefFields form={form} />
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
      <FilmOptions control={control} />
    </form>
  );
}
