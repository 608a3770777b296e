import { useState } from "react";
import { type SourceText, useTranslation } from "#i18n";
import { Button, QIconComponent, ScrollFilter } from "#ui";
import { SearchField } from "./search-field.tsx";

export interface Tag {
  /** What is searched for. */
  value: string;
  label: SourceText;
}

/** The tag that stands for everything. */
const ALL: Tag = { value: "all", label: "All" };

interface SearchBarProps {
  tags: readonly Tag[];
  placeholder: string;
  /** What stands in the field at first; without it the tags are shown. */
  defaultText?: string;
  /** @param query empty for everything */
  onSearch: (query: string, isTag: boolean) => void;
}

/** Finds sounds by their tags, or by a text. */
export function SearchBar({ tags, placeholder, defaultText, onSearch }: SearchBarProps) {
  const { t } = useTranslation();
  /** Nothing while the tags are shown. */
  const [text, setText] = useState(defaultText);
  const searchTag = (tag: string) => onSearch(tag === ALL.value ? "" : tag, true);
  return (
    <div className="flex h-9 shrink-0 items-center gap-2 px-6">
      {text === undefined ? (
        <TagSelector
          tags={tags}
          onSelect={searchTag}
          onOpenField={() => {
            setText("");
            onSearch("", false);
          }}
        />
      ) : (
        <>
          <SearchField
            autoFocus={defaultText === undefined}
            value={text}
            placeholder={placeholder}
            onChange={setText}
            onSearch={() => onSearch(text, false)}
          />
          <Button
            variant="icon"
            size="chevron"
            aria-label={t("Close")}
            onClick={() => {
              setText(undefined);
              searchTag(ALL.value);
            }}
          >
            <QIconComponent name="lumora_common_system_close" size={14} />
          </Button>
        </>
      )}
    </div>
  );
}

interface TagSelectorProps {
  tags: readonly Tag[];
  onSelect: (tag: string) => void;
  /** The user wants to write what to search for. */
  onOpenField: () => void;
}

function TagSelector({ tags, onSelect, onOpenField }: TagSelectorProps) {
  const { t } = useTranslation();
  return (
    <div className="min-w-0 flex-1">
      <ScrollFilter
        options={[ALL, ...tags].map(({ value, label }) => ({ value, label: t(label) }))}
        defaultActive={ALL.value}
        onSelectChange={onSelect}
        prevPage
        nextPage
        shortcut={
          <div className="border-l pl-2">
            <Button variant="icon" size="chevron" aria-label={t("Search")} onClick={onOpenField}>
              <QIconComponent name="lumora_common_system_search_find" size={16} />
            </Button>
          </div>
        }
      />
    </div>
  );
}
