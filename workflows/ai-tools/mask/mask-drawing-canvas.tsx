/*
 * Shows a picture with strokes over it, and turns pointer and wheel events into strokes and
 * changes of view. Pointer positions arrive in stage pixels and pass through toLayer before they
 * are stored, so strokes stay on the picture whatever the zoom and pan. A stroke begins on pointer
 * down, grows on each move and becomes a history step only on release or when the pointer leaves.
 * The current painting is held twice: in a ref that handlers and the handle read, and in state
 * that renders it.
 */
import type { KonvaEventObject } from "konva/lib/Node";
import {
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { Circle, Group, Image as KonvaImage, Layer, Line, Rect, Stage } from "react-konva";
import { exportMask, exportPreview } from "./export.ts";
import { fitPicture, type Point, type Size, toLayer, turnWheel, type View } from "./geometry.ts";
import type { MaskLine } from "./mask-line.ts";
import {
  beginLine,
  extendLine,
  type HistoryStep,
  openPainting,
  type Painting,
  record,
  redo,
  undo,
} from "./painting.ts";

export interface MaskDrawingCanvasHandle {
  /**
   * Includes a stroke that is still being drawn.
   */
  readonly lines: readonly MaskLine[];
  undo: () => void;
  redo: () => void;
  clear: () => void;
  /** White strokes on black in the picture's own size, as a data address; empty without a stroke. */
  exportThresholdMask: () => string;
  /** The picture with the strokes over it, as a data address; empty without a picture. */
  exportImage: () => string;
}

interface MaskDrawingCanvasProps {
  /** The strokes to start with. */
  defaultLines?: readonly MaskLine[];
  backgroundImageUrl?: string;
  brushColor?: string;
  /** Diameter in pixels of the screen. */
  brushSize?: number;
  brushOpacity?: number;
  drawingEnabled?: boolean;
  mode?: "draw" | "erase";
  /**
   * Called after the cleared step has been reported through the two change callbacks.
   */
  onClear?: () => void;
  /** Gets whether there are strokes. */
  onDrawingChange?: (hasLines: boolean) => void;
  /**
   * Called when a stroke ends and after undo, redo and clear, not while a stroke grows. The step
   * is an index into the history, or -1 before its first entry.
   */
  onHistoryChange: (step: number, history: readonly HistoryStep[]) => void;
  ref?: Ref<MaskDrawingCanvasHandle>;
}

const noLines: readonly MaskLine[] = [];
const wholePicture: View = { zoom: 1, pan: { x: 0, y: 0 } };

/** A picture to paint on with a round brush. */
export function MaskDrawingCanvas({
  defaultLines = noLines,
  backgroundImageUrl,
  brushColor = "#9D9DFF",
  brushSize = 20,
  brushOpacity = 0.85,
  drawingEnabled = true,
  mode = "draw",
  onClear,
  onDrawingChange,
  onHistoryChange,
  ref,
}: MaskDrawingCanvasProps) {
  const container = useRef<HTMLDivElement>(null);
  // Zero until the container is measured after the first render.
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  const [view, setView] = useState(wholePicture);
  // In stage pixels, not layer units. Undefined hides the brush.
  const [brush, setBrush] = useState<Point>();
  const [painting, showPainting] = useState(() => openPainting(defaultLines));
  // Several events may come before the next render.
  const latest = useRef(painting);
  // A ref, since a move may follow the press before React has rendered again.
  const isStroking = useRef(false);
  const picture = usePicture(backgroundImageUrl);
  const fit =
    picture && fitPicture({ width: picture.naturalWidth, height: picture.naturalHeight }, size);

  // Runs before the browser paints, so the stage is not seen at zero size.
  useLayoutEffect(() => {
    const { clientWidth: width = 0, clientHeight: height = 0 } = container.current ?? {};
    setSize({ width, height });
  }, []);

  // The ref is set first and at once. Were moves to build on the rendered state instead, two of
  // them between renders would both extend the same old stroke, and the first point would be lost.
  const change = (next: Painting) => {
    latest.current = next;
    showPainting(next);
  };
  // For undo, redo and clear, which can change whether there are strokes at all. The end of a
  // stroke reports only its history, as its beginning has already reported the rest.
  const changeStep = (next: Painting) => {
    change(next);
    onDrawingChange?.(next.lines.length > 0);
    onHistoryChange(next.step, next.history);
  };

  // Without a dependency list the handle is made anew on each render, so the exports see the
  // current picture and fit. The strokes come from the ref and are current even between renders.
  useImperativeHandle(ref, () => ({
    get lines() {
      return latest.current.lines;
    },
    undo: () => changeStep(undo(latest.current)),
    redo: () => changeStep(redo(latest.current)),
    clear() {
      // Clearing is recorded as a step with no strokes, so it can be undone.
      changeStep(record(latest.current, noLines));
      onClear?.();
    },
    exportThresholdMask() {
      const { lines } = latest.current;
      if (!picture || !fit || lines.length === 0) return "";
      return exportMask(lines, { width: picture.naturalWidth, height: picture.naturalHeight }, fit);
    },
    exportImage: () => (picture && fit ? exportPreview(latest.current.lines, picture, fit) : ""),
  }));

  const pointer = (event: KonvaEventObject<PointerEvent | WheelEvent>) =>
    event.target.getStage()?.getPointerPosition() ?? undefined;

  const begin = (event: KonvaEventObject<PointerEvent>) => {
    const point = pointer(event);
    // The menu of another button keeps the release to itself, and the stroke would go on.
    if (!drawingEnabled || !point || event.evt.button !== 0) return;
    // The layer is drawn at layer * zoom + pan, and toLayer reverses that. With zoom 2 and pan
    // -100, a pointer at 300 is stored as 200.
    const { x, y } = toLayer(point, view);
    const isErasing = mode === "erase";
    isStroking.current = true;
    // The width is divided by the zoom to keep the brush's size on the screen: at zoom 2 a brush
    // of 20 is stored as 10 and drawn as 20. When erasing, the colour has no effect but the
    // opacity does, and anything below 1 would leave a trace of the strokes beneath.
    change(
      beginLine(latest.current, {
        points: [x, y],
        color: isErasing ? "#ffffff" : brushColor,
        width: brushSize / view.zoom,
        opacity: isErasing ? 1 : brushOpacity,
        globalCompositeOperation: isErasing ? "destination-out" : "source-over",
      }),
    );
    onDrawingChange?.(true);
  };
  const move = (event: KonvaEventObject<PointerEvent>) => {
    const point = pointer(event);
    // The brush follows the pointer between strokes too.
    setBrush(point);
    if (point && isStroking.current && drawingEnabled) {
      change(extendLine(latest.current, toLayer(point, view)));
    }
  };
  const end = () => {
    // A release and a leave can both follow one press, and the second must not record the same
    // stroke again.
    if (!isStroking.current) return;
    isStroking.current = false;
    // Beginning and extending change the strokes but not the history, so a whole stroke becomes
    // one step here, however many moves it had.
    const next = record(latest.current, latest.current.lines);
    change(next);
    onHistoryChange(next.step, next.history);
  };
  const turn = (event: KonvaEventObject<WheelEvent>) => {
    // Keeps the browser from scrolling the page, or zooming it with Ctrl.
    event.evt.preventDefault();
    const point = pointer(event);
    if (point) setView(turnWheel(view, event.evt, point, size));
  };

  // The picture and the strokes share this transform, or they would drift apart. They are separate
  // layers, each with its own canvas, so erasing can't cut into the picture. The brush's layer
  // goes without it and keeps its size on the screen.
  const placed = { ...view.pan, scaleX: view.zoom, scaleY: view.zoom };
  return (
    <div ref={container} className="size-full cursor-none touch-none overflow-hidden">
      <Stage
        {...size}
        onPointerDown={begin}
        onPointerMove={move}
        onPointerUp={end}
        onPointerLeave={() => {
          setBrush(undefined);
          end();
        }}
        onWheel={turn}
      >
        <Layer {...placed}>
          <Checkerboard {...size} />
          {picture && <KonvaImage image={picture} {...fit} />}
        </Layer>
        <Layer {...placed} listening={false}>
          {painting.lines.map(({ color, width, points, ...line }, index) => (
            <Line
              // biome-ignore lint/suspicious/noArrayIndexKey: a stroke is its place in the order
              key={index}
              {...line}
              points={[...points]}
              stroke={color}
              strokeWidth={width}
              tension={0.5}
              lineCap="round"
              lineJoin="round"
            />
          ))}
        </Layer>
        <Layer listening={false}>
          {brush && drawingEnabled && (
            <Group {...brush}>
              <Circle radius={brushSize / 2} fill="#00000099" perfectDrawEnabled={false} />
              <Circle
                radius={brushSize / 2}
                stroke={brushColor}
                strokeWidth={1}
                dash={[2, 2]}
                strokeScaleEnabled={false}
                perfectDrawEnabled={false}
              />
            </Group>
          )}
        </Layer>
      </Stage>
    </div>
  );
}

/**
 * In layer units, so the cells grow with the zoom.
 */
const CELL = 16;

/** Shows through where the picture doesn't reach, or is transparent. */
const Checkerboard = memo(function Checkerboard({ width, height }: Size) {
  // For 736 by 360 this gives 46 columns and 23 rows, the last row reaching past the edge. A width
  // of zero gives no cells at all.
  const columns = Math.ceil(width / CELL);
  const cells = Array.from({ length: columns * Math.ceil(height / CELL) }, (_, index) => ({
    column: index % columns,
    row: Math.floor(index / columns),
  }));
  return (
    <Group opacity={0.3} listening={false}>
      {cells.map(({ column, row }) => (
        <Rect
          key={`${column} ${row}`}
          x={column * CELL}
          y={row * CELL}
          width={CELL}
          height={CELL}
          fill={column % 2 === row % 2 ? "#D5D6DA" : "#E9EAEE"}
        />
      ))}
    </Group>
  );
});

/** The picture once it is there, in a way that the canvas can be read. */
function usePicture(address: string | undefined): HTMLImageElement | undefined {
  const [picture, setPicture] = useState<HTMLImageElement>();
  useEffect(() => {
    // The old picture goes at once, so nothing is exported with it while the next one loads.
    setPicture(undefined);
    if (!address) return;
    const image = new Image();
    // Must be set before the address. A picture from another origin loaded without it would taint
    // the canvas, and toDataURL would throw.
    image.crossOrigin = "anonymous";
    image.onload = () => setPicture(image);
    image.src = address;
    return () => {
      // A slow load of an earlier address must not replace the picture of a later one.
      image.onload = null;
    };
  }, [address]);
  return picture;
}
