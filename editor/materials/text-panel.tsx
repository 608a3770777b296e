import { useQuery } from "@tanstack/react-query";
import { AnimatePresence, MotionConfig, motion } from "motion/react";
import { type CSSProperties, useState } from "react";
import { getFlowerList } from "#app";
import type { FontStyleRecord } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { ScrollArea, Tabs, TabsList, TabsTrigger } from "#ui";
import { applyFontStyleToClip, fontStyleToCss } from "../caption-style/font-style.ts";
import { ClipId } from "../model/clip-id.ts";
import { DefaultSubtitleSetting } from "../model/default-subtitle-setting.ts";
import { newTextClip } from "../model/new-clips.ts";
import { takeAvailableTrack } from "../model/tracks.ts";
import { PanelHeader } from "../shared/panel-header.tsx";
import { PresetCard } from "../shared/preset-card.tsx";
import { fontListAtom } from "../state/caption-style.ts";
import { editDraft } from "../state/history.ts";
import { selectedClipsAtom } from "../state/model.ts";
import { playheadAtom } from "../state/playback.ts";
import { SearchFailed } from "./search-results.tsx";

interface TextPreset {
  id: string;
  /** Address of its picture. */
  cover: string;
  /** Of a moving text, which can't be added. */
  url: string;
  css_style?: CSSProperties;
  font_style?: FontStyleRecord;
}

/** The side panel of ready-made texts. */
export function TextPanel() {
  const { t } = useTranslation();
  const [tab, setTab] = useState("basic");
  const { data, error, refetch } = useQuery({
    queryKey: ["getFlowerList"],
    queryFn: getFlowerList,
    staleTime: Number.POSITIVE_INFINITY,
  });
  const isBasic = tab === "basic";
  const presets: TextPreset[] = isBasic
    ? (data?.static ?? []).map((entry) => ({
        id: entry.id,
        cover: entry.icon,
        url: entry.url,
        css_style: fontStyleToCss(entry),
        font_style: entry,
      }))
    : (data?.dynamic ?? []).map(({ id, icon, url }) => ({ id, cover: icon, url }));
  const outside = { opacity: 0, x: isBasic ? -20 : 20 };
  return (
    <section className="flex size-full flex-col">
      <PanelHeader
        title={t("Text")}
        extra={
          <Tabs value={tab} onValueChange={setTab}>
            <TabsList>
              <TabsTrigger value="basic">{t("Basic")}</TabsTrigger>
              <TabsTrigger value="dynamic">{t("Dynamic")}</TabsTrigger>
            </TabsList>
          </Tabs>
        }
      />
      <ScrollArea className="min-h-0 flex-1">
        {error && <SearchFailed error={error} onRetry={() => refetch()} />}
        <MotionConfig reducedMotion="user" transition={{ duration: 0.2, ease: "easeInOut" }}>
          <AnimatePresence mode="wait" initial={false}>
            <motion.div
              key={tab}
              initial={outside}
              animate={{ opacity: 1, x: 0 }}
              exit={outside}
              className="grid grid-cols-[repeat(auto-fill,minmax(152px,1fr))] gap-2 px-6 pb-4"
            >
              {presets.map((preset) => (
                <PresetCard
                  key={preset.id}
                  preset={preset}
                  isSelected={false}
                  showAdd
                  canEdit={false}
                  canDelete={false}
                  onAdd={addText}
                />
              ))}
              {data && presets.length === 0 && (
                <p className="col-span-full text-center text-foreground-tertiary text-sm">
                  {t("There are none yet")}
                </p>
              )}
            </motion.div>
          </AnimatePresence>
        </MotionConfig>
      </ScrollArea>
    </section>
  );
}

/** In seconds. */
const TEXT_LENGTH = 3;

/** A new text at the playhead. */
function addText({ url, font_style }: TextPreset): void {
  if (url || !font_style) return;
  const startTime = store.get(playheadAtom);
  const range = { startTime, endTime: startTime + TEXT_LENGTH };
  const { fontId } = DefaultSubtitleSetting;
  const plain = newTextClip({ ...range, text: "Lumora", positionY: 50, fontId, scale: 10 }, "text");
  const clip = applyFontStyleToClip(plain, font_style, store.get(fontListAtom));
  let trackIndex = 0;
  let clipIndex = 0;
  editDraft(({ text }) => {
    trackIndex = takeAvailableTrack(text, range);
    clipIndex = text[trackIndex].push(clip) - 1;
  });
  const clipId = new ClipId({ trackType: "text", trackIndex, clipIndex, clipType: "text" });
  store.set(selectedClipsAtom, [clipId]);
  // Enter opens the new text, and doesn't add another one.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
