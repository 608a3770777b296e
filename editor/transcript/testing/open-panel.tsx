/** The transcript panel over a sample film, for tests that use it as a person does. */

import { Provider } from "jotai";
import { vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { draftAtom } from "../../state/model.ts";
import { currentTimeAtom } from "../../state/playback.ts";
import { transcriptAtom } from "../../state/transcript.ts";
import { openSample } from "../../testing/sample-project.ts";
import { isCaptionWord, wordsToSentence } from "../model/words.ts";
import { TranscriptPanel } from "../panel/transcript-panel.tsx";

/** Every word takes half a second, the silence after it included. */
export function openPanel(...lines: string[]) {
  openSample(...lines);
  store.set(currentTimeAtom, 0);
  const onSeek = vi.fn((time: number) => store.set(currentTimeAtom, time));
  const remove = show(
    <Provider store={store}>
      <div style={{ width: 400, height: 700 }}>
        <TranscriptPanel onSeek={onSeek} />
      </div>
    </Provider>,
  );
  return { onSeek, remove };
}

export const textOf = (text: string) => page.getByText(text, { exact: true });
export const press = (name: string) =>
  userEvent.click(page.getByRole("button", { name, exact: true }));

/** What each line of the transcript says in the film. */
export const captions = () =>
  store.get(transcriptAtom).map(({ words }) => wordsToSentence(words.filter(isCaptionWord)));
/** In seconds. */
export const filmLength = () => store.get(draftAtom).main[0].at(-1)?.base.base.displayRange.endTime;
