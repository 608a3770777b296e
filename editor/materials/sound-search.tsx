import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";
import { AudioItem } from "../shared/audio-item.tsx";
import type { BrollViewRequest } from "../state/material.ts";
import { acceptSound } from "./accept-material.ts";
import { BrollTypeConfig } from "./broll-types.ts";
import { SearchBar, type Tag } from "./search-bar.tsx";
import { searchMaterials } from "./search-materials.ts";
import { SearchResults } from "./search-results.tsx";
import { usePagedSearch } from "./use-paged-search.ts";

const categories: Tag[] = [
  { value: "cartoon", label: "Cartoon" },
  { value: "swoosh", label: "Swoosh" },
  { value: "video_games", label: "Video Games" },
  { value: "comedy", label: "Comedy" },
  { value: "animation", label: "Animation" },
  { value: "magic", label: "Magic" },
];

interface SoundSearchProps {
  request: BrollViewRequest;
  /** What is searched for at first. */
  firstQuery: string;
}

/** Sound effects for a word. */
export function SoundSearch({ request, firstQuery }: SoundSearchProps) {
  const { t } = useTranslation();
  const [found, sounds] = usePagedSearch(soundPages(firstQuery));

  const items = found.pages.flat();
  return (
    <>
      <SearchBar
        tags={categories}
        placeholder={t(BrollTypeConfig.audio.placeholder)}
        defaultText={firstQuery}
        onSearch={(query) => sounds.search(soundPages(query))}
      />
      <SearchResults
        found={found}
        isEmpty={!found.isLoading && items.every(({ similarity }) => similarity === 0)}
        reserve={1 / 3}
        onMore={() => sounds.more()}
      >
        <div className="px-3 py-2">
          {items.map((item) => (
            <AudioItem
              key={item.asset_id}
              title={item.name}
              url={item.url_path}
              defaultDuration={item.duration}
              defaultCover={<QIconComponent name="lumora_common_system_music_sound" size={32} />}
              onAdd={() => acceptSound(request, item)}
            />
          ))}
        </div>
      </SearchResults>
    </>
  );
}

/** Only the list of all sounds has more than one page. */
const soundPages = (query: string) => searchMaterials(BrollTypeConfig.audio, query, query !== "");
