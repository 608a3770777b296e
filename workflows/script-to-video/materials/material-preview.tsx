import { useEffect, useState } from "react";
import { ImagePreviewModal } from "../../preview/image-preview-modal.tsx";
import { VideoPreviewModal } from "../../preview/video-preview-modal.tsx";
import { isVideoMaterial, type Material } from "./read-material.ts";

interface MaterialPreviewProps {
  material: Material;
  onClose: () => void;
}

/** Shows a material over the whole window. */
export function MaterialPreview({ material, onClose }: MaterialPreviewProps) {
  const { file, url, originName } = material;
  const [src, setSrc] = useState(url);
  useEffect(() => {
    if (url || !file) return;
    const address = URL.createObjectURL(file);
    setSrc(address);
    return () => URL.revokeObjectURL(address);
  }, [url, file]);

  if (!src) return null;
  const Viewer = isVideoMaterial(material) ? VideoPreviewModal : ImagePreviewModal;
  return <Viewer src={src} title={originName} onClose={onClose} />;
}
