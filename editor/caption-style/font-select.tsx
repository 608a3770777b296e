import { useAtomValue } from "jotai";
import { getLocale, useTranslation } from "#i18n";
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "#ui";
import { fontFamilies } from "../shared/page-fonts.ts";
import { fontListAtom } from "../state/caption-style.ts";

interface FontSelectProps {
  fontId: string;
  onChange: (fontId: string) => void;
}

/** The fonts, each name in its own. Pointing at one applies it already. */
export function FontSelect({ fontId, onChange }: FontSelectProps) {
  const { t } = useTranslation();
  const fonts = useAtomValue(fontListAtom);
  const isChinese = getLocale() === "zh";
  const rank = ({ language }: { language: string }) => Number((language === "zh") !== isChinese);
  const choose = (id: string) => {
    if (id !== fontId) onChange(id);
  };
  return (
    <Select
      value={fonts.some(({ id }) => String(id) === fontId) ? fontId : ""}
      onValueChange={choose}
    >
      <SelectTrigger aria-label={t("Font")}>
        <SelectValue placeholder={t("选择字体")} />
      </SelectTrigger>
      <SelectContent>
        {fonts
          .toSorted((a, b) => rank(a) - rank(b))
          .map(({ id, name, path }) => (
            <SelectItem key={id} value={String(id)} onPointerEnter={() => choose(String(id))}>
              <span style={{ fontFamily: fontFamilies(path) }}>{name}</span>
            </SelectItem>
          ))}
      </SelectContent>
    </Select>
  );
}
