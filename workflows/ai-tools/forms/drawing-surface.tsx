import { useId, useRef, useState } from "react";
import { dataURLtoFile, uploadFile, useErrorToast, useSingleUpload } from "#app";
import { useTranslation } from "#i18n";
import {
  Button,
  Dialog,
  DialogClose,
  DialogContent,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  QIconComponent,
  SimpleTooltip,
  Slider,
  ToggleGroup,
  ToggleGroupItem,
  ToolButton,
} from "#ui";
import { MaskDrawingCanvas, type MaskDrawingCanvasHandle } from "../mask/mask-drawing-canvas.tsx";
import type { MaskLine } from "../mask/mask-line.ts";

/** An area that the user has painted and confirmed. */
export interface PaintedMask {
  /** Where the mask is stored. */
  key: string;
  /** The picture with the strokes, as a data address. */
  preview: string;
  lines: readonly MaskLine[];
}

interface DrawingSurfaceProps {
  /** Of the form. */
  sessionId: string;
  pictureUrl?: string;
  /** The strokes of the last confirmed painting. */
  lines?: readonly MaskLine[];
  onConfirm: (mask: PaintedMask) => void;
  onClose: () => void;
}

/** Lets the user paint an area of a picture. Closing it keeps nothing. */
export function DrawingSurface({
  sessionId,
  pictureUrl,
  lines = [],
  onConfirm,
  onClose,
}: DrawingSurfaceProps) {
  const { t } = useTranslation();
  const canvas = useRef<MaskDrawingCanvasHandle>(null);
  const [mode, setMode] = useState("draw");
  const [brushSize, setBrushSize] = useState(20);
  const [canUndo, setCanUndo] = useState(false);
  const [canRedo, setCanRedo] = useState(false);
  const [hasLines, setHasLines] = useState(lines.length > 0);
  const { isUploading, start } = useSingleUpload();
  const showError = useErrorToast();
  const sizeTitleId = useId();

  const confirm = async ({ lines, exportImage, exportThresholdMask }: MaskDrawingCanvasHandle) => {
    try {
      const preview = exportImage();
      const mask = await start(async (abortController) => {
        const file = await dataURLtoFile(exportThresholdMask(), "mask_image.png");
        return uploadFile(file, { scene: "ai_tools", sessionId }, { abortController });
      });
      if (mask) onConfirm({ key: mask.key, preview, lines });
    } catch (error) {
      showError(error, "The mask was not stored:");
    }
  };

  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        hideCloseButton
        aria-describedby={undefined}
        className="w-fit max-w-full gap-4 px-7.75 py-8"
        onInteractOutside={(event) => event.preventDefault()}
      >
        <DialogHeader className="flex-row items-center justify-between pr-0">
          <DialogTitle>{t("Drawing Surface")}</DialogTitle>
          <DialogClose asChild>
            <Button variant="icon" size="chevron" aria-label={t("Close")}>
              <QIconComponent name="lumora_common_system_close" size={16} />
            </Button>
          </DialogClose>
        </DialogHeader>
        <div className="h-90 w-184 overflow-hidden rounded-md">
          <MaskDrawingCanvas
            ref={canvas}
            defaultLines={lines}
            backgroundImageUrl={pictureUrl}
            mode={mode === "erase" ? "erase" : "draw"}
            brushSize={brushSize}
            drawingEnabled={!isUploading}
            onHistoryChange={(step, history) => {
              setCanUndo(step > 0);
              setCanRedo(step < history.length - 1);
            }}
            onDrawingChange={setHasLines}
          />
        </div>
        <DialogFooter className="items-center sm:justify-start">
          {/* Without a choice the brush paints. */}
          <ToggleGroup type="single" value={mode} onValueChange={setMode}>
            <SimpleTooltip content={t("Draw")}>
              <ToggleGroupItem value="draw" aria-label={t("Draw")}>
                <QIconComponent name="lumora_common_system_stylesetting" size={16} />
              </ToggleGroupItem>
            </SimpleTooltip>
            <SimpleTooltip content={t("Erase")}>
              <ToggleGroupItem value="erase" aria-label={t("Erase")}>
                <QIconComponent name="lumora_common_system_eraser" size={16} />
              </ToggleGroupItem>
            </SimpleTooltip>
          </ToggleGroup>
          <span id={sizeTitleId} className="ml-2 whitespace-nowrap text-sm">
            {t("Brush Size")}
          </span>
          <div className="w-36">
            <Slider
              aria-labelledby={sizeTitleId}
              value={[brushSize]}
              onValueChange={([size = 0]) => setBrushSize(size)}
            />
          </div>
          <ToolButton
            icon="lumora_common_system_arrow_undo"
            label={t("Undo")}
            disabled={!canUndo}
            onClick={() => canvas.current?.undo()}
          />
          <ToolButton
            icon="lumora_common_system_arrow_restore"
            label={t("Redo")}
            disabled={!canRedo}
            onClick={() => canvas.current?.redo()}
          />
          <Button
            className="ml-auto"
            disabled={!hasLines || isUploading}
            onClick={() => canvas.current?.clear()}
          >
            {t("Reset")}
          </Button>
          <SimpleTooltip content={hasLines ? t("Sure") : t("aiTools.surface.submitAdvice")}>
            {/* A disabled button gets no pointer. */}
            <span>
              <Button
                variant="primary"
                disabled={!hasLines}
                loading={isUploading}
                onClick={() => canvas.current && void confirm(canvas.current)}
              >
                {t("Sure")}
              </Button>
            </span>
          </SimpleTooltip>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
