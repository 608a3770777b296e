// Objects that callers hold: each is deleted by whoever made it or asked for it.
import type {
  EngineDecodedImageUnit,
  EngineDrawable,
  EngineImage,
  EngineMap,
  EngineNativeImage,
  EngineObject,
  EngineVector,
} from "#editor-kernel/contract";

/** Something that callers delete; using it afterwards throws. */
export class Deletable implements EngineObject {
  private deleted = false;

  delete(): void {
    this.checkAlive();
    this.deleted = true;
  }

  protected checkAlive(): void {
    if (this.deleted) throw new Error("The engine object has been deleted");
  }
}

export class Vector<Item> extends Deletable implements EngineVector<Item> {
  constructor(private items: Item[] = []) {
    super();
  }

  size(): number {
    this.checkAlive();
    return this.items.length;
  }

  get(index: number): Item | undefined {
    this.checkAlive();
    return this.items[index];
  }

  push_back(item: Item): void {
    this.checkAlive();
    this.items.push(item);
  }

  override delete(): void {
    super.delete();
    this.items = [];
  }
}

export function* itemsOf<Item>(vector: EngineVector<Item>): Generator<Item> {
  for (let index = 0; index < vector.size(); index++) {
    const item = vector.get(index);
    if (item !== undefined) yield item;
  }
}

export class KeyedMap<Value> extends Deletable implements EngineMap<Value> {
  constructor(private readonly entries: ReadonlyMap<string, Value>) {
    super();
  }

  size(): number {
    this.checkAlive();
    return this.entries.size;
  }

  keys(): EngineVector<string> {
    this.checkAlive();
    return new Vector([...this.entries.keys()]);
  }

  get(key: string): Value | undefined {
    this.checkAlive();
    return this.entries.get(key);
  }
}

export class DecodedImage extends Deletable implements EngineDecodedImageUnit {
  referenceId = "";
  onMainTrack = false;
  assetPts = 0;
  image: EngineImage | undefined;
}

/** A picture of the page that the engine can upload. */
export class Picture extends Deletable implements EngineImage {
  constructor(private readonly native: EngineNativeImage) {
    super();
  }

  get source(): EngineNativeImage {
    this.checkAlive();
    return this.native;
  }

  _Width(): number {
    return this.source.width;
  }

  _Height(): number {
    return this.source.height;
  }
}

/** The surface that frames are drawn on, in device pixels. */
export class Drawable extends Deletable implements EngineDrawable {
  private width = 0;
  private height = 0;

  constructor(width: number, height: number) {
    super();
    this._UpdateSize(width, height);
  }

  _Width(): number {
    return this.width;
  }

  _Height(): number {
    return this.height;
  }

  /** A canvas takes whole pixels, so part of one is dropped. */
  _UpdateSize(width: number, height: number): void {
    this.width = Math.floor(width);
    this.height = Math.floor(height);
  }
}
