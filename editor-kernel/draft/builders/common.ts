import { type MessageType, type TimeRangeModel, VideoAssetModel } from "#draft";
import { isHttpUrl } from "../../util/addresses.ts";
import { deepCopy } from "../deep-copy.ts";

/**
 * Builds one kind of message. Made without an argument it holds a new one with all defaults and hands
 * out one after the other; made with a message it edits that one in place.
 */
export abstract class BuilderCommonBase<Model extends object> {
  private current: Model | undefined;
  private readonly isCreator: boolean;

  constructor(
    private readonly messageType: MessageType<Model>,
    private readonly defaults: () => Model,
    existing?: Model,
  ) {
    this.current = existing;
    this.isCreator = existing === undefined;
  }

  /** The new message is made on first need, so that a builder used once builds once. */
  protected get model(): Model {
    this.current ??= this.messageType.create(this.defaults());
    return this.current;
  }

  /** Back to the defaults: in a new message, or written into the one that is edited. */
  reset(): void {
    if (this.isCreator) this.current = undefined;
    else Object.assign(this.model, this.defaults());
  }

  /** Hands out the new message and starts the next; of a message that is edited, a copy. */
  fetchModel(): Model {
    if (!this.isCreator) return deepCopy(this.model);
    const { model } = this;
    this.reset();
    return model;
  }
}

/** The builder class of a kind of message. */
export function builderOf<Model extends object>(
  type: MessageType<Model>,
  defaults: () => NoInfer<Model>,
) {
  return class extends BuilderCommonBase<Model> {
    constructor(existing?: Model) {
      super(type, defaults, existing);
    }
  };
}

/**
 * The builder class of a wrapper: it sets what every asset has, and gives its subclass the inner model.
 * Messages that lack one of the two on the way get it.
 */
export function assetBuilderOf<
  Inner extends { base?: VideoAssetModel },
  Model extends { base?: Inner },
>(type: MessageType<Model>, innerType: MessageType<Inner>, defaults: () => NoInfer<Model>) {
  return class extends builderOf(type, defaults) {
    protected get inner(): Inner {
      return baseOf(this.model, innerType);
    }

    protected get asset(): VideoAssetModel {
      return baseOf(this.inner, VideoAssetModel);
    }

    set id(id: number) {
      this.asset.id = id;
    }

    set path(path: string) {
      this.asset.path = path;
    }

    set duration(seconds: number) {
      this.asset.duration = seconds;
    }

    set clipRange(range: TimeRangeModel) {
      this.asset.clipRange = range;
    }

    set displayRange(range: TimeRangeModel) {
      this.asset.displayRange = range;
    }
  };
}

function baseOf<Inner>(message: { base?: Inner }, type: MessageType<Inner>): Inner {
  message.base ??= type.create();
  return message.base;
}

/** A field of a message, or an entry of a list; made when there is none yet. */
export function ensure<Owner, Key extends keyof Owner>(
  owner: Owner,
  key: Key,
  make: () => NonNullable<Owner[Key]>,
): NonNullable<Owner[Key]> {
  const value = owner[key];
  if (value !== undefined && value !== null) return value;
  const made = make();
  owner[key] = made;
  return made;
}

/** A web address is streamed, so it belongs to the wrapper; any other names a file. */
export function setBuilderMediaStreamUrl(
  builder: { mediaStreamUrl: string; path: string },
  address: string,
): void {
  if (isHttpUrl(address)) builder.mediaStreamUrl = address;
  else builder.path = address;
}
