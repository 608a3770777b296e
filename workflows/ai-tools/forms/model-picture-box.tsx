import { type ReactNode, useState } from "react";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent } from "#ui";
import { DrawingSurface, type PaintedMask } from "./drawing-surface.tsx";
import { type ToolPicture, ToolPictureBox } from "./tool-picture-box.tsx";

interface ModelPictureBoxProps {
  title: ReactNode;
  /** Of the form. */
  sessionId: string;
  value: ToolPicture | null;
  onChange: (picture: ToolPicture | null) => void;
  /** Whether the user paints where the product goes. */
  isPaintable: boolean;
  painting?: PaintedMask;
  onPainted: (painting: PaintedMask) => void;
  /** Whether the form was refused for want of a painting. */
  lacksPainting: boolean;
  /** Counts the refusals, so that each one draws the eye anew. */
  refusals: number;
}

/** The picture of the model that wears the product. */
export function ModelPictureBox({
  title,
  sessionId,
  value,
  onChange,
  isPaintable,
  painting,
  onPainted,
  lacksPainting,
  refusals,
}: ModelPictureBoxProps) {
  const { t } = useTranslation();
  const [isPainting, setIsPainting] = useState(false);
  return (
    <>
      <ToolPictureBox
        title={title}
        sessionId={sessionId}
        value={value}
        preview={painting?.preview}
        onChange={onChange}
        className="h-50.5"
      >
        {value?.url && isPaintable && (
          <Button
            key={refusals}
            type="button"
            size="chevron"
            aria-label={t("Drawing Surface")}
            aria-invalid={lacksPainting || undefined}
            className={cn(
              "absolute top-2 right-10",
              lacksPainting &&
                "border border-warning motion-safe:animate-[bounce_0.5s_ease-in-out_2]",
            )}
            onClick={() => setIsPainting(true)}
          >
            <QIconComponent name="lumora_common_system_stylesetting" size={16} />
          </Button>
        )}
      </ToolPictureBox>
      {isPainting && (
        <DrawingSurface
          sessionId={sessionId}
          pictureUrl={value?.url}
          lines={painting?.lines}
          onClose={() => setIsPainting(false)}
          onConfirm={(mask) => {
            onPainted(mask);
            setIsPainting(false);
          }}
        />
      )}
    </>
  );
}
