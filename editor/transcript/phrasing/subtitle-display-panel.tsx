import { useAtom } from "jotai";
import { useEffect, useRef } from "react";
import { setShortcutBlocked } from "#app";
import { useTranslation } from "#i18n";
import { Input, Slider, useFollowedValue } from "#ui";
import { editProject } from "../../edits/edit.ts";
import { FoldOut } from "../../shared/fold-out.tsx";
import { maximumWordsAtom } from "../../state/model.ts";
import { updateSubtitleTrackFromTranscript } from "../model/captions.ts";
import { hasSameLines, resplitTranscriptByMaxWords } from "../model/phrasing.ts";

/** Words of one caption line. */
const MIN_WORDS_PER_LINE = 5;
const MAX_WORDS_PER_LINE = 50;

/** Sets how many words a caption line may have, and breaks all lines anew. */
export function SubtitleDisplayPanel({ open }: { open: boolean }) {
  const { t } = useTranslation();
  const [maximumWords, setMaximumWords] = useAtom(maximumWordsAtom);
  /** What stands in the field counts only when the user is done with it. */
  const [typed, setTyped] = useFollowedValue(String(maximumWords));
  /** The Enter key chooses the same number again. */
  const isEntered = useRef(false);

  useEffect(() => {
    setShortcutBlocked(open);
    return () => setShortcutBlocked(false);
  }, [open]);

  const apply = (wished: number) => {
    const most = Math.min(Math.max(wished, MIN_WORDS_PER_LINE), MAX_WORDS_PER_LINE);
    setTyped(String(most));
    setMaximumWords(most);
    editProject((edit) => {
      const transcript = resplitTranscriptByMaxWords(edit.transcript, most);
      if (hasSameLines(transcript, edit.transcript)) return edit;
      return updateSubtitleTrackFromTranscript({ ...edit, transcript });
    });
  };
  const leaveField = () => {
    // Who only passes through keeps the lines that were broken or joined by hand.
    if (isEntered.current || typed !== String(maximumWords)) apply(Math.round(Number(typed)));
    isEntered.current = false;
  };

  return (
    <FoldOut open={open}>
      <div className="text-sm">
        <h3 className="font-medium">{t("Subtitle display")}</h3>
        <p className="text-foreground-secondary">{t("maximum words per line.")}</p>
      </div>
      <div className="flex items-center gap-4">
        <Slider
          variant="brand"
          min={MIN_WORDS_PER_LINE}
          max={MAX_WORDS_PER_LINE}
          value={[maximumWords]}
          aria-label={t("maximum words per line.")}
          onValueChange={([most = MIN_WORDS_PER_LINE]) => apply(most)}
        />
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the field says nothing when left empty */}
        <div className="w-20 shrink-0" onBlur={leaveField}>
          <Input
            type="number"
            value={typed}
            aria-label={t("maximum words per line.")}
            onChange={({ target }) => setTyped(target.value)}
            onKeyUp={({ key, currentTarget }) => {
              if (key !== "Enter") return;
              isEntered.current = true;
              currentTarget.blur();
            }}
          />
        </div>
      </div>
    </FoldOut>
  );
}
