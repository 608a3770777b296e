import { getBGM } from "#app";
import type { SoundItem } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { ClipId } from "../model/clip-id.ts";
import { appendMusicTrackClip } from "../model/new-clips.ts";
import { AudioItem, AudioItemSkeleton } from "../shared/audio-item.tsx";
import { PanelHeader } from "../shared/panel-header.tsx";
import { editDraft } from "../state/history.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { durationAtom } from "../state/playback.ts";
import { BrollConstructor } from "./broll-constructor.ts";
import type { FetchPage } from "./paged-search.ts";
import { SearchBar, type Tag } from "./search-bar.tsx";
import { SearchResults } from "./search-results.tsx";
import { usePagedSearch } from "./use-paged-search.ts";

const BGM_PAGE_SIZE = 40;

const MUSIC_TAGS: Tag[] = [
  { value: "pop", label: "Pop" },
  { value: "rock", label: "Rock" },
  { value: "electronic", label: "Electronic" },
  { value: "cinematic", label: "Cinematic" },
  { value: "hip_hop", label: "Hip Hop" },
  { value: "acoustic_guitar", label: "Acoustic Guitar" },
  { value: "ukulele", label: "Ukulele" },
  { value: "piano", label: "Piano" },
  { value: "glockenspiel", label: "Glockenspiel" },
  { value: "synth", label: "Synth" },
  { value: "happy", label: "Happy" },
  { value: "positive", label: "Positive" },
  { value: "relaxed", label: "Relaxed" },
  { value: "inspirational", label: "Inspirational" },
  { value: "epic", label: "Epic" },
  { value: "vlog", label: "Vlog" },
  { value: "commercials", label: "Commercials" },
  { value: "tutorials", label: "Tutorials" },
  { value: "business", label: "Business" },
  { value: "gaming", label: "Gaming" },
];

/** The side panel of background music. */
export function MusicPanel() {
  const { t } = useTranslation();
  const [found, music] = usePagedSearch(musicPages(""));

  const items = found.pages.flat();
  return (
    <section className="flex size-full flex-col">
      <PanelHeader title={t("Recommend")} />
      <SearchBar
        tags={MUSIC_TAGS}
        placeholder={t("Search for music")}
        onSearch={(query, isTag) => music.search(musicPages(query, !isTag || query !== ""))}
      />
      <SearchResults
        found={found}
        isEmpty={!found.isLoading && items.every(({ similarity }) => similarity === 0)}
        // Every scroll downwards asks for the next page.
        reserve={Number.POSITIVE_INFINITY}
        onMore={() => music.more()}
      >
        <div className="grid grid-cols-[repeat(auto-fill,minmax(min(250px,100%),1fr))] px-3 py-2">
          {items.map((item) => (
            <AudioItem
              key={`bgm_${item.asset_id}`}
              showSlider
              title={item.name}
              url={item.url_path}
              cover={item.cover_url_path}
              defaultDuration={item.duration}
              onAdd={() => addMusic(item)}
            />
          ))}
          {items.length === 0 && found.isLoading && placeholders}
        </div>
      </SearchResults>
    </section>
  );
}

const placeholders = Array.from({ length: BGM_PAGE_SIZE }, (_, index) => (
  // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
  <AudioItemSkeleton key={index} />
));

/** Only the list of all music has more than one page. */
function musicPages(query: string, isOnePage = false): FetchPage<SoundItem> {
  return async (page) => {
    const { items, next_page = 0 } = await getBGM({ query, page, per_page: BGM_PAGE_SIZE });
    return { items, nextPage: next_page < 1 || isOnePage ? undefined : page + 1 };
  };
}

/** After the music that there is already. */
function addMusic(item: SoundItem): void {
  const material = BrollConstructor.createRawMaterialFromInternal(item);
  editDraft(({ music: [track] }) => appendMusicTrackClip(track, material, store.get(durationAtom)));
  const clipIndex = store.get(draftAtom).music[0].length - 1;
  const id = { trackType: "music", trackIndex: 0, clipIndex, clipType: "audio" } as const;
  store.set(selectedClipsAtom, [new ClipId(id)]);
}
