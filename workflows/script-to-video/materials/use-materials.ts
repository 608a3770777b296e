import { useCallback, useEffect, useEffectEvent, useRef, useState } from "react";
import { getVideoInfo, UploadQueue, useLatest } from "#app";
import { isVideoMaterial, type Material, newMaterial, readMaterial } from "./read-material.ts";

export interface MaterialsOptions {
  /** Materials of the service. Another list takes the place of all there are. */
  initialFiles: readonly Material[];
  /** Gets the selected materials. */
  onFilesChange: (materials: Material[]) => void;
  /** Of the wizard that the files are uploaded for. */
  sessionId: string;
  /** Media types as a file input takes them. */
  acceptedTypes: string;
}

/** The materials of a video, the newest first. Files are uploaded one after another. */
export function useMaterials({
  initialFiles,
  onFilesChange,
  sessionId,
  acceptedTypes,
}: MaterialsOptions) {
  const [materials, setMaterials] = useState<readonly Material[]>([]);
  const latest = useLatest(materials);
  const change = useCallback((id: string, update: Partial<Material>) => {
    setMaterials((last) => last.map((one) => (one.id === id ? { ...one, ...update } : one)));
  }, []);
  const [queue] = useState(
    () =>
      new UploadQueue({
        scene: "script_video",
        sessionId,
        onChange(id, update) {
          const isStored = update.status === "completed";
          change(id, isStored ? { ...update, checked: true } : update);
        },
      }),
  );

  useEffect(() => {
    let isReplaced = false;
    setMaterials(initialFiles);
    const completeVideos = async () => {
      for (const { id, url, thumbnail } of initialFiles.filter(isVideoMaterial)) {
        if (isReplaced || !url) continue;
        const info = await getVideoInfo(url).catch(() => undefined);
        if (info) change(id, { duration: info.duration, thumbnail: info.thumbnail || thumbnail });
      }
    };
    void completeVideos();
    return () => {
      isReplaced = true;
      queue.clear();
      for (const material of latest.current) release(material);
    };
  }, [initialFiles, queue, latest, change]);

  const reported = useRef<Material[]>([]);
  const report = useEffectEvent((all: readonly Material[]) => {
    const selected = all.filter(({ checked }) => checked);
    const { current: last } = reported;
    // The progress of an upload changes none of them.
    if (selected.length === last.length && selected.every((one, index) => one === last[index])) {
      return;
    }
    reported.current = selected;
    onFilesChange(selected);
  });
  useEffect(() => report(materials), [materials]);

  const add = async (files: Iterable<File>) => {
    const added = Array.from(files, newMaterial);
    setMaterials((last) => [...added, ...last]);
    const read = await Promise.all(
      added.map(async ({ id, file }) => {
        const removal = queue.announce(id);
        const found = await readMaterial(file, acceptedTypes);
        if (removal.aborted) release(found);
        change(id, found.errMsg ? { ...found, status: "error" } : found);
        return { id, file, isGood: !found.errMsg };
      }),
    );
    await queue.add(read.filter(({ isGood }) => isGood));
  };

  const remove = (material: Material) => {
    queue.remove(material.id);
    release(material);
    setMaterials((last) => last.filter(({ id }) => id !== material.id));
  };

  const toggle = ({ id, checked }: Material) => change(id, { checked: !checked });
  return { materials, add, remove, toggle };
}

function release({ thumbnail }: Pick<Material, "thumbnail">): void {
  if (thumbnail?.startsWith("blob:")) URL.revokeObjectURL(thumbnail);
}
