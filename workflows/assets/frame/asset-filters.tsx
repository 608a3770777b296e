import { useSearchParams } from "react-router";
import { useTranslation } from "#i18n";
import { SimpleSelect, Tabs, TabsList, TabsTrigger } from "#ui";
import {
  type AssetFilterOption,
  type AssetTab,
  type AssetTime,
  choose,
  chooseKind,
  selectedOf,
} from "../items/asset-filters.ts";

interface AssetFiltersProps {
  tabs: readonly AssetTab[];
  times: readonly AssetTime[];
  onTabsChange: (tabs: AssetTab[]) => void;
  onTimesChange: (times: AssetTime[]) => void;
}

/** Chooses what the library lists. The page's address keeps the tab. */
export function AssetFilters({ tabs, times, onTabsChange, onTimesChange }: AssetFiltersProps) {
  const { t } = useTranslation();
  const [, setQuery] = useSearchParams();
  const selected = selectedOf(tabs);
  const chooseTab = (tab: string) => {
    setQuery({ tab }, { replace: true });
    onTabsChange(choose(tabs, tab));
  };
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-6 gap-y-2">
      <Tabs value={selected?.id} onValueChange={chooseTab}>
        <TabsList style="gradient-bottom" className="-ml-1 bg-transparent [&>div]:gap-6">
          {tabs.map(({ id, title }) => (
            <TabsTrigger key={id} value={id} className="px-0 text-base">
              {t(title)}
            </TabsTrigger>
          ))}
        </TabsList>
      </Tabs>
      <div className="flex items-center gap-3">
        {selected?.items && (
          <>
            <FilterSelect
              label={t("Type")}
              options={selected.items}
              onChoose={(id) => onTabsChange(chooseKind(tabs, id))}
            />
            <span className="h-4 w-px bg-border" />
          </>
        )}
        <FilterSelect
          label={t("Time")}
          options={times}
          onChoose={(id) => onTimesChange(choose(times, id))}
        />
      </div>
    </div>
  );
}

interface FilterSelectProps {
  label: string;
  options: readonly AssetFilterOption[];
  onChoose: (id: string) => void;
}

function FilterSelect({ label, options, onChoose }: FilterSelectProps) {
  return (
    <div className="flex items-center gap-2 text-foreground-secondary text-sm">
      <span>{label}:</span>
      <SimpleSelect
        aria-label={label}
        className="h-8 w-auto min-w-28"
        options={options.map(({ id, title }) => ({ value: id, label: title }))}
        value={selectedOf(options)?.id}
        onValueChange={onChoose}
      />
    </div>
  );
}
