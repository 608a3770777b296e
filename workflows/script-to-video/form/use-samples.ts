import { queryOptions, useQueryClient } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { getScriptConfigExample, useErrorToast } from "#app";
import type { ScriptConfigExample } from "#app/contract";
import { getLocale } from "#i18n";

const request = queryOptions({
  queryKey: ["script samples"],
  queryFn: getScriptConfigExample,
  staleTime: Number.POSITIVE_INFINITY,
  retry: false,
});

/** Gives one sample after another, in the language of the page. */
export function useSamples(onSample: (sample: ScriptConfigExample) => void) {
  const cache = useQueryClient();
  const showError = useErrorToast();
  const [isWaiting, setWaiting] = useState(false);
  const next = useRef(0);
  useEffect(() => void cache.prefetchQuery(request), [cache]);

  const tryNext = async () => {
    setWaiting(true);
    try {
      const samples = (await cache.fetchQuery(request))[getLocale()] ?? [];
      const sample = samples[next.current % samples.length];
      next.current++;
      if (sample) onSample(sample);
    } catch (error) {
      showError(error);
    }
    setWaiting(false);
  };
  return { tryNext, isWaiting };
}
