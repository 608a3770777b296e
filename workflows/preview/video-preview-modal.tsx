import { SimplePlayer } from "./simple-player.tsx";

interface VideoPreviewModalProps {
  src: string;
  title: string;
  onClose: () => void;
  className?: string;
}

/** Plays a film over the whole window. */
export function VideoPreviewModal({ src, className }: VideoPreviewModalProps) {
  return <SimplePlayer src={src} className={className} />;
}
