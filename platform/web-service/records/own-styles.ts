import { randomUUID } from "node:crypto";
import type { Collection } from "./collection.ts";

type Own<Style> = Style & { id: string | number };

/** The styles that accounts keep for themselves, the newest first. */
export class OwnStyles<Style extends object> {
  /** @param records by the accounts */
  constructor(private readonly records: Collection<{ styles: Own<Style>[] }>) {}

  of(account: string): Own<Style>[] {
    return this.records.get(account)?.styles ?? [];
  }

  add(account: string, styles: Style[]): void {
    const added = styles.map((style) => ({ ...style, id: randomUUID() }));
    this.records.put(account, { styles: [...added, ...this.of(account)] });
  }

  /** Answers whether the account has all of them. */
  update(account: string, changed: Own<Style>[]): boolean {
    const styles = this.of(account);
    const known = changed.every(({ id }) => styles.some((style) => style.id === id));
    if (!known) return false;
    const latest = styles.map((style) => changed.find(({ id }) => id === style.id) ?? style);
    this.records.put(account, { styles: latest });
    return true;
  }

  delete(account: string, ids: string[]): void {
    const styles = this.of(account).filter(({ id }) => !ids.includes(String(id)));
    this.records.put(account, { styles });
  }
}
