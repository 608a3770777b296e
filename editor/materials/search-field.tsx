import { useTranslation } from "#i18n";
import { InputWithIcon, QIconComponent } from "#ui";

interface SearchFieldProps {
  value: string;
  placeholder: string;
  allowClear?: boolean;
  autoFocus?: boolean;
  onChange: (text: string) => void;
  /** By Enter or the icon. */
  onSearch: () => void;
}

export const LONGEST_QUERY = 500;

/** What to search for. */
export function SearchField({
  value,
  placeholder,
  allowClear,
  autoFocus,
  onChange,
  onSearch,
}: SearchFieldProps) {
  const { t } = useTranslation();
  return (
    <InputWithIcon
      value={value}
      placeholder={placeholder}
      aria-label={placeholder}
      maxLength={LONGEST_QUERY}
      allowClear={allowClear}
      autoFocus={autoFocus}
      endIcon={
        <>
          <QIconComponent name="lumora_common_system_search_find" size={14} />
          <span className="sr-only">{t("Search")}</span>
        </>
      }
      onChange={({ target }) => onChange(target.value)}
      onKeyUp={({ key }) => {
        if (key === "Enter") onSearch();
      }}
      onIconClick={onSearch}
    />
  );
}
