import { zodResolver } from "@hookform/resolvers/zod";
import { useEffect } from "react";
import { useForm } from "react-hook-form";
import { z } from "zod";
import { reporter } from "#app";
import type { WaitListForm } from "#app/contract";
import { useTranslation } from "#i18n";
import {
  Button,
  FormControl,
  FormField,
  FormLabel,
  FormMessage,
  MultiSelect,
  SimpleSelect,
} from "#ui";
import { MOST_CHOICES, questions } from "./questions.ts";

type Answers = WaitListForm["answers"];

const ERROR = "Please select at least one option.";
/** The fields are named by the places of the questions: their texts would lead into each other. */
const schema = z.object(
  Object.fromEntries(
    questions.map(({ multi }, index) => [
      String(index),
      multi ? z.array(z.string()).min(1, ERROR) : z.string().min(1, ERROR),
    ]),
  ),
);
const defaultValues: Answers = Object.fromEntries(
  questions.map(({ multi }, index) => [String(index), multi ? [] : ""]),
);

interface WaitListQuestionnaireProps {
  /** Gets the answers by their questions. The form waits for it. */
  onSubmit: (answers: Answers) => Promise<void>;
}

export function WaitListQuestionnaire({ onSubmit }: WaitListQuestionnaireProps) {
  const { t } = useTranslation();
  const { control, handleSubmit, formState } = useForm<Answers>({
    resolver: zodResolver(schema),
    defaultValues,
  });
  useEffect(() => reporter.onElementShow("QUESTION_SUB"), []);

  const submit = handleSubmit((values) =>
    onSubmit(
      Object.fromEntries(
        questions.map(({ question }, index) => [question, values[String(index)] ?? ""]),
      ),
    ),
  );
  return (
    <form className="flex w-full max-w-90 flex-col gap-4" onSubmit={(event) => void submit(event)}>
      {questions.map(({ question, options, multi }, index) => (
        <FormField
          key={question}
          control={control}
          name={String(index)}
          render={({ field: { value, onChange, ref, ...field } }) => (
            <>
              <FormLabel>
                {index + 1}.&nbsp;{t(question)}
                {multi && ` (${t("Select at most 3")})`}
              </FormLabel>
              {multi ? (
                <FormControl>
                  <MultiSelect
                    {...field}
                    ref={ref}
                    placeholder={t("Choose multiple")}
                    options={options.map((option) => ({ value: option, label: t(option) }))}
                    value={Array.isArray(value) ? value : []}
                    onChange={onChange}
                    limit={MOST_CHOICES}
                  />
                </FormControl>
              ) : (
                <FormControl>
                  <SimpleSelect
                    {...field}
                    ref={ref}
                    placeholder={t("Choose one")}
                    options={options.map((option) => ({ value: option, label: option }))}
                    value={typeof value === "string" ? value : ""}
                    onValueChange={onChange}
                  />
                </FormControl>
              )}
              <FormMessage />
            </>
          )}
        />
      ))}
      <Button type="submit" variant="primary" size="lg" loading={formState.isSubmitting}>
        {t("Submit")}
      </Button>
    </form>
  );
}
