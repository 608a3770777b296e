import { I18nPluginBase } from "../../plugin/known-plugins.ts";
import type { WebPlayer } from "../../web-player.ts";

const TAG = "i18-plugin";
const DEFAULT_LANG = "zh";

/** By plugin label, then by the key of the text. */
export type TextMap = Record<string, Record<string, string>>;

export interface Dictionary {
  /** "en", for one. */
  lang: string;
  map: TextMap;
}

export interface I18nOptions {
  lang?: string;
  langDict?: Dictionary[];
}

/** The texts of the player's plugins in other languages than those they bring. */
export class I18nPlugin extends I18nPluginBase {
  /** What all players share, the additions of each included. */
  static defaultDict: Dictionary[] | undefined;

  private dictionaries: Dictionary[] = [];
  private current: TextMap | undefined;

  override beforeInstall(): void {
    if (I18nPlugin.defaultDict) this.dictionaries = I18nPlugin.defaultDict;
  }

  override afterInstall(player: WebPlayer, options: I18nOptions = {}): void {
    for (const dictionary of options.langDict ?? []) {
      const known = this.find(dictionary.lang);
      if (known) Object.assign(known.map, dictionary.map);
      else this.add(dictionary);
    }
    const lang = options.lang || navigator.language || DEFAULT_LANG;
    const dictionary =
      this.find(lang) ?? this.dictionaries.find((other) => lang.startsWith(other.lang));
    this.current = dictionary?.map;
    player.logger.i(TAG, "use lang: ", lang, dictionary !== undefined);
  }

  /** Empty when no dictionary has it. */
  text(label: string, key: string): string {
    return this.current?.[label]?.[key] ?? "";
  }

  /** For a language that is new here, the texts count from the next player on. */
  addDict(map: TextMap, lang = DEFAULT_LANG): void {
    const known = this.find(lang);
    if (!known) {
      this.add({ lang, map });
      return;
    }
    for (const [label, texts] of Object.entries(map))
      known.map[label] = { ...known.map[label], ...texts };
  }

  /** The caller's own stays as it is: another player may be given the same one. */
  private add({ lang, map }: Dictionary): void {
    this.dictionaries.unshift({ lang, map: { ...map } });
  }

  private find(lang: string): Dictionary | undefined {
    return this.dictionaries.find((dictionary) => dictionary.lang === lang);
  }
}
