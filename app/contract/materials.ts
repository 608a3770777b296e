/** What the editor adds to a video: music, found material, pictures, fonts and caption styles. */

export interface MaterialQuery {
  /** Everything when left out. */
  query?: string;
  /** Counted from 1. */
  page: number;
  per_page: number;
  /** The speech around the word that the search starts from. */
  context?: string;
}

interface FoundItem {
  /** How well the item fits the query, 0 to 1. With 0 it is offered because nothing fits. */
  similarity?: number;
}

export interface SoundItem extends FoundItem {
  asset_id: string;
  name: string;
  /** Address of the sound. */
  url_path: string;
  cover_url_path?: string;
  /** In seconds. */
  duration: number;
}

export interface VisualItem extends FoundItem {
  id: string;
  url: string;
  cover_url: string;
  width: number;
  height: number;
  /** In seconds; videos only. */
  duration?: number;
}

export interface MusicPage {
  items: SoundItem[];
  /** Missing or below 1 on the last page. */
  next_page?: number;
}
/** Of what was found for a word. */
export interface MaterialPage<Item> {
  items: Item[];
  /** Its number, or an address whose "page" value gives it; absent on the last page. */
  next_page?: number | string;
}

export interface MaterialDetail {
  url: string;
  width: number;
  height: number;
}

export interface FontRecord {
  id: string;
  name: string;
  /** Address of the font file. */
  url: string;
  /** Where the render engine keeps it. */
  path: string;
  /** A language code. */
  language: string;
}

/** A caption style. Colours are 0xRRGGBB, opacities and sizes percent. */
export interface FontStyleRecord {
  id: string | number;
  font_size: number;
  font_path: string;
  thickness: boolean;
  italic: boolean;
  underline: boolean;
  text_color: number;
  text_color_alpha: number;
  /** 0 left, 1 centre, 2 right. */
  align_type: number;
  letter_space: number;
  line_space: number;
  stroke: { color: number; width: number }[];
  shadow_intensity: number;
  shadow_color: number;
  shadow_alpha: number;
  shadow_shift: { x: number; y: number };
  auto_wrap?: { had_adjust_max_width: boolean; doc_width: number };
}

export interface FontStyleList {
  /** Built in. */
  fixed: FontStyleRecord[];
  /** The account's own. */
  custom: FontStyleRecord[];
}

interface TextPreset {
  id: string;
  /** Address of its picture. */
  icon: string;
  url: string;
}

export interface TextPresetList {
  static: (TextPreset & FontStyleRecord)[];
  dynamic: TextPreset[];
}
