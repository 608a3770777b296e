import { useRef } from "react";
import { getVideoInfo } from "#app";
import type { LongToShortExample, LongToShortResources } from "#app/contract";
import { getLocale } from "#i18n";

interface SampleVideo {
  example: LongToShortExample;
  /** In milliseconds. */
  duration: number;
  thumbnail: string;
}

/** Answers a function that loads one sample film after another, in the language of the page. */
export function useSampleVideos(
  samples: LongToShortResources["examples"],
  onSample: (sample: SampleVideo) => void,
  onIsLoading: (isLoading: boolean) => void,
) {
  const next = useRef(0);

  return async () => {
    const examples = samples[getLocale()] ?? [];
    const example = examples[next.current % examples.length];
    next.current++;
    if (!example?.url) return;
    onIsLoading(true);
    try {
      const { duration, thumbnail } = await getVideoInfo(example.url);
      onSample({ example, duration: Math.round(1000 * duration), thumbnail });
    } catch (error) {
      console.error("The example video for the long-to-short analysis has an error.", error);
    }
    onIsLoading(false);
  };
}
