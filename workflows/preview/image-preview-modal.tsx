interface ImagePreviewModalProps {
  /** The picture shown first. */
  src: string;
  /** All pictures of the result. */
  srcs?: readonly string[];
  isShowDownload?: boolean;
  /** False for files that don't come from the service's own video pipeline. */
  isDirectlyDownload?: boolean;
  /** Also the file name of a download. */
  title: string;
  onClose: () => void;
  /** Gets the picture that is about to be downloaded. */
  onStartDownload?: (url: string) => void;
  className?: string;
}

/** Shows the pictures of a result over the whole window. */
export function ImagePreviewModal({ src, title, className }: ImagePreviewModalProps) {
  return <img src={src} alt={title} className={className} />;
}
