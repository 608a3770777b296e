import { useState } from "react";
import type { UseFormReturn } from "react-hook-form";
import { getTargetAudience, useErrorToast } from "#app";
import { useTranslation } from "#i18n";
import { FormControl, FormField, FormLabel, FormMessage, Input, Textarea } from "#ui";
import type { ScriptConfigValues } from "./config-values.ts";
import { TargetAudienceInput } from "./target-audience-input.tsx";

/** What the film is about, and for whom. */
export function BriefFields({ form }: { form: UseFormReturn<ScriptConfigValues> }) {
  const { t } = useTranslation();
  const showError = useErrorToast();
  const { control } = form;
  const [audiences, setAudiences] = useState<string[]>([]);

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
    <>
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
    </>
  );
}
