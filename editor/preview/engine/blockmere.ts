/**
 * The one render engine of the page, with the files and fonts that are stored in it. Each is fetched once;
 * all of it stays for the next visit of the editor.
 */

import type { Size } from "#draft";
import { BlockmereInit, BlockmereInitOptionDefault, type BlockmereModule } from "#editor-kernel";
import { addPageFont } from "../../shared/page-fonts.ts";
import { convertRelativePathToExternal, rememberAddress } from "./stored-files.ts";

export interface FontFile {
  url: string;
  /** Texts name their font by it. */
  fontId: string;
  /** Where the engine keeps the file. */
  fontPath: string;
}

export interface MediaFile {
  url: string;
  assetInfo: Size;
  /** Where the engine keeps the file; clips and backgrounds name it. */
  filePath: string;
}

type AssetMap = ReadonlyMap<string, Size>;

class Blockmere {
  /** Missing until `asyncInitBlockmere` has ended well. */
  instance: BlockmereModule | undefined;
  private start: Promise<BlockmereModule> | undefined;
  private readonly assets = new Map<string, Size>();
  private readonly assetListeners = new Set<(assets: AssetMap) => void>();
  private readonly fonts = new Map<string, FontFile>();
  /** Fetches by their path in the engine, under way or done. */
  private readonly stores = new Map<string, Promise<void>>();
  private readonly storedFonts = new Set<string>();
  private readonly fontListeners = new Set<(fontId: string) => void>();

  /** Sizes of the stored media, by their paths. */
  get assetMap(): AssetMap {
    return this.assets;
  }

  /** Starts the engine unless it runs; after a failure the next call tries again. */
  async asyncInitBlockmere(): Promise<void> {
    this.start ??= BlockmereInit(new BlockmereInitOptionDefault());
    try {
      this.instance = await this.start;
    } catch (error) {
      this.start = undefined;
      throw error;
    }
  }

  /** Tells of every newly stored file, until the answer is called. */
  onAssetMapChange(listener: (assets: AssetMap) => void): () => void {
    this.assetListeners.add(listener);
    return () => this.assetListeners.delete(listener);
  }

  /** Makes fonts known, so that `storeUsedFonts` finds them by their ids. */
  prepareAllFont(fonts: FontFile[]): void {
    for (const font of fonts) this.fonts.set(font.fontId, font);
  }

  /**
   * Settles once the texts of these fonts are drawn with them. One that can't be had is reported and left
   * out: its texts have the engine's own face until a later call gets it.
   */
  async storeFont(fonts: FontFile[]): Promise<void> {
    for (const font of fonts) {
      // The engine's own face has no file.
      if (!font.url) continue;
      try {
        await this.once(font.fontPath, () => this.fetchFont(font));
      } catch (error) {
        console.warn(`The font "${font.fontPath}" is missing:`, error);
      }
    }
  }

  /** Fetches the fonts of these ids that are still missing, before all others. */
  storeUsedFonts(fontIds: ReadonlySet<string>): void {
    for (const id of fontIds) {
      const font = this.fonts.get(id);
      if (font && !this.storedFonts.has(id)) void this.storeFont([font]);
    }
  }

  /** Tells the id of every newly stored font, until the answer is called. */
  onFontStored(listener: (fontId: string) => void): () => void {
    this.fontListeners.add(listener);
    return () => this.fontListeners.delete(listener);
  }

  /** Rejects when the file can't be had. */
  storeFile({ url, assetInfo, filePath }: MediaFile): Promise<void> {
    return this.once(filePath, async () => {
      await this.fetchFile(url, filePath);
      rememberAddress(filePath, url);
      this.assets.set(filePath, assetInfo);
      for (const listener of this.assetListeners) listener(this.assets);
    });
  }

  /** An address from which the page can read a clip's media. */
  getAbsoluteUrl(path: string): string {
    return convertRelativePathToExternal(path);
  }

  private async fetchFont({ url, fontId, fontPath }: FontFile): Promise<void> {
    const module = await this.fetchFile(url, fontPath);
    await module.addFont({ fontId, fontPath });
    await addPageFont(fontPath, module.FS.readFile(fontPath));
    this.storedFonts.add(fontId);
    for (const listener of this.fontListeners) listener(fontId);
  }

  private async fetchFile(url: string, path: string): Promise<BlockmereModule> {
    const [{ ok, status, body }] = await Promise.all([fetch(url), this.asyncInitBlockmere()]);
    const { instance } = this;
    if (!instance) throw new Error("The render engine hasn't started");
    if (!ok || !body) throw new Error(`${url} answers ${status}`);
    await instance.storeFileContent(body, path);
    return instance;
  }

  private once(path: string, store: () => Promise<void>): Promise<void> {
    const known = this.stores.get(path);
    if (known) return known;
    const work = store();
    this.stores.set(path, work);
    work.catch(() => this.stores.delete(path));
    return work;
  }
}

export const blockmere = new Blockmere();
