import { upload } from "../service/uploads.ts";
import { isUploadCanceled } from "./is-upload-canceled.ts";
import { uploadFailure } from "./upload-failure.ts";
import { askForPlaces, type UploadOwner, type UploadPlace } from "./upload-file.ts";
import type { UploadItem } from "./upload-item.ts";

interface ChosenFile {
  id: string;
  file: File;
}

interface UploadQueueOptions extends UploadOwner {
  /** Gets what changes about an item, until it is removed. */
  onChange: (id: string, change: Partial<UploadItem>) => void;
  /** Awaited once a file is stored, before the item counts as completed. */
  onStored?: (id: string, file: UploadPlace) => unknown;
}

/** Uploads the files of a list one after another, in the order in which they were added. */
export class UploadQueue {
  /** By item. One that was removed has none. */
  private readonly aborts = new Map<string, AbortController>();
  private readonly waiting: (ChosenFile & { place: UploadPlace })[] = [];
  private isWorking = false;

  constructor(private readonly options: UploadQueueOptions) {}

  /** Takes note of an item before its file is fetched and checked: it may be removed meanwhile. */
  announce(id: string): AbortSignal {
    const abort = new AbortController();
    this.aborts.set(id, abort);
    return abort.signal;
  }

  /** Asks for the places of all these files at once. Those not announced, or removed, are left out. */
  async add(files: readonly ChosenFile[]): Promise<void> {
    const wanted = files.filter(({ id }) => this.aborts.has(id));
    if (wanted.length === 0) return;
    const places = await this.placesOf(wanted);
    wanted.forEach((chosen, index) => {
      const place = places[index];
      if (place) this.enqueue({ ...chosen, place });
      else this.fail(chosen.id, undefined);
    });
    await this.work();
  }

  /** Also for an item that was refused. */
  remove(id: string): void {
    this.aborts.get(id)?.abort();
    this.aborts.delete(id);
  }

  /** Removes all; for the end of the list. */
  clear(): void {
    for (const id of this.aborts.keys()) this.remove(id);
  }

  private async placesOf(wanted: readonly ChosenFile[]) {
    try {
      const files = wanted.map(({ file }) => file);
      return await askForPlaces(files, this.options);
    } catch (error) {
      console.error("The service gave no places for files to upload", error);
      return [];
    }
  }

  private enqueue(next: ChosenFile & { place: UploadPlace }) {
    const { bucket, key, businessId } = next.place;
    this.waiting.push(next);
    this.change(next.id, { bucket, key, businessId });
  }

  private async work() {
    if (this.isWorking) return;
    this.isWorking = true;
    for (let next = this.waiting.shift(); next; next = this.waiting.shift()) await this.send(next);
    this.isWorking = false;
  }

  private async send({ id, file, place }: ChosenFile & { place: UploadPlace }) {
    const abortController = this.aborts.get(id);
    if (!abortController) return;
    const onProgress = (progress: number) => this.change(id, { progress });
    try {
      this.change(id, { status: "uploading" });
      await upload(file, place.bucket, place.key, { abortController, onProgress });
      if (abortController.signal.aborted) return;
      await this.options.onStored?.(id, place);
      this.change(id, { status: "completed", progress: 100 });
      this.aborts.delete(id);
    } catch (error) {
      if (isUploadCanceled(error)) return;
      console.error(`"${file.name}" was not uploaded`, error);
      this.fail(id, error);
    }
  }

  private fail(id: string, error: unknown) {
    const errMsg = uploadFailure(error, "An error occurred while uploading the file.");
    this.change(id, { status: "error", errMsg });
    this.aborts.delete(id);
  }

  private change(id: string, change: Partial<UploadItem>) {
    if (this.aborts.has(id)) this.options.onChange(id, change);
  }
}
