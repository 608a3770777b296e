import { randomUUID } from "node:crypto";
import { z } from "zod";
import type { FontStyleRecord } from "#app/contract";
import type { Collection } from "../records/collection.ts";

/** The styles of one account, the newest first. */
export interface OwnFontStyles {
  styles: FontStyleRecord[];
}

const colour = z.int().min(0).max(0xffffff);
const percent = z.number().min(0).max(100);

/** What a page sends. Fields that this service doesn't know are dropped. */
export const fontStyle: z.ZodType<FontStyleRecord> = z.object({
  id: z.union([z.string(), z.number()]),
  font_size: z.number(),
  font_path: z.string(),
  thickness: z.boolean(),
  italic: z.boolean(),
  underline: z.boolean(),
  text_color: colour,
  text_color_alpha: percent,
  align_type: z.int(),
  letter_space: z.number(),
  line_space: z.number(),
  stroke: z.array(z.object({ color: colour, width: z.number().min(0) })),
  shadow_intensity: percent,
  shadow_color: colour,
  shadow_alpha: percent,
  shadow_shift: z.object({ x: z.number(), y: z.number() }),
  auto_wrap: z.object({ had_adjust_max_width: z.boolean(), doc_width: z.number() }).optional(),
});

/** The caption styles that accounts keep for themselves. */
export class FontStyles {
  readonly #records: Collection<OwnFontStyles>;

  constructor(records: Collection<OwnFontStyles>) {
    this.#records = records;
  }

  of(account: string): FontStyleRecord[] {
    return this.#records.get(account)?.styles ?? [];
  }

  add(account: string, styles: FontStyleRecord[]): void {
    const added = styles.map((style) => ({ ...style, id: randomUUID() }));
    this.#records.put(account, { styles: [...added, ...this.of(account)] });
  }

  /** Answers whether the account has all of them. */
  update(account: string, changed: FontStyleRecord[]): boolean {
    const styles = this.of(account);
    const known = changed.every(({ id }) => styles.some((style) => style.id === id));
    if (!known) return false;
    const latest = styles.map((style) => changed.find(({ id }) => id === style.id) ?? style);
    this.#records.put(account, { styles: latest });
    return true;
  }

  delete(account: string, ids: string[]): void {
    const styles = this.of(account).filter(({ id }) => !ids.includes(String(id)));
    this.#records.put(account, { styles });
  }
}
