import { useMemo, useState } from "react";
import type { VisualItem } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import type { BrollViewRequest } from "../state/material.ts";
import { playheadAtom } from "../state/playback.ts";
import { acceptVisual } from "./accept-material.ts";
import { BrollTypeConfig, type VisualType } from "./broll-types.ts";
import { layoutMasonry } from "./masonry.ts";
import { MaterialCard } from "./material-card.tsx";
import { SearchField } from "./search-field.tsx";
import { searchMaterials } from "./search-materials.ts";
import { SearchResults } from "./search-results.tsx";
import { usePagedSearch } from "./use-paged-search.ts";

interface VisualSearchProps {
  request: BrollViewRequest;
  type: VisualType;
  /** What is searched for at first. */
  firstQuery: string;
  onSeek: (time: number) => void;
}

/** Pictures, videos or emojis for a word. */
export function VisualSearch({ request, type, firstQuery, onSeek }: VisualSearchProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(firstQuery);
  const pagesFor = (query: string) => searchMaterials(BrollTypeConfig[type], query);
  const [found, search] = usePagedSearch(pagesFor(firstQuery));

  /** Of several words the last one gets the material, while the playhead waits at the first. */
  const add = (item: VisualItem) => {
    const { startTime, endTime } = acceptVisual(request, type, item);
    const time = store.get(playheadAtom);
    if (time < startTime || time >= endTime) onSeek(startTime);
  };

  const columns = useMemo(() => layoutMasonry(found.pages, type), [found.pages, type]);
  return (
    <>
      <div className="px-6">
        <SearchField
          allowClear
          value={text}
          placeholder={t(BrollTypeConfig[type].placeholder)}
          onChange={(changed) => {
            setText(changed);
            // An emptied field shows all there is, unless nothing is found without a text.
            if (changed === "" && !BrollTypeConfig[type].needsQuery)
              search.search(pagesFor(changed));
          }}
          onSearch={() => search.search(pagesFor(text))}
        />
      </div>
      <SearchResults
        found={found}
        isEmpty={found.pages.flat().every(({ similarity }) => similarity === 0)}
        reserve={1 / 3}
        onMore={() => search.more()}
      >
        <div className="grid auto-cols-fr grid-flow-col gap-2 px-6 py-4">
          {columns.map((cards, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: columns never change their places
            <div key={index} className="flex flex-col items-center gap-2">
              {cards.map(({ item, width, height }) => (
                <MaterialCard
                  key={item.id}
                  type={type}
                  data={item}
                  width={width}
                  height={height}
                  scale={type === "emoji" ? 0.5 : 1}
                  onClick={add}
                />
              ))}
            </div>
          ))}
        </div>
      </SearchResults>
    </>
  );
}
