/** Degrees clockwise. */
export type Angle = 0 | 90 | 180 | 270;

/** The angle between 0 and 270 that any multiple of 90 comes to; nothing for other numbers. */
export function toAngle(degrees: number): Angle | undefined {
  const turns = ((degrees % 360) + 360) % 360;
  return turns === 0 || turns === 90 || turns === 180 || turns === 270 ? turns : undefined;
}

type TurnedStyle = Pick<
  CSSStyleDeclaration,
  "width" | "height" | "maxWidth" | "maxHeight" | "margin" | "transform" | "transformOrigin"
>;

/** Around the upper left corner, and back into the box that the element then covers. */
const turns: Record<Angle, string> = {
  0: "",
  90: "rotate(90deg) translateY(-100%)",
  180: "rotate(180deg) translate(-100%, -100%)",
  270: "rotate(270deg) translateX(-100%)",
};
const MIRROR = "scaleX(-1) translateX(-100%)";

/**
 * Lets a picture cover a box of this size when it is mirrored and then turned. On its side its element
 * is as wide as the box is high.
 */
export function turnPicture(
  angle: Angle,
  isMirror: boolean,
  box: { width: number; height: number },
): TurnedStyle {
  const liesOnSide = angle === 90 || angle === 270;
  const width = liesOnSide ? `${(box.height / box.width) * 100}%` : "";
  const height = liesOnSide ? `${(box.width / box.height) * 100}%` : "";
  return {
    width,
    maxWidth: width,
    height,
    maxHeight: height,
    margin: liesOnSide ? "0" : "",
    transformOrigin: "0 0",
    transform: `${turns[angle]} ${isMirror ? MIRROR : ""}`.trim(),
  };
}

/** Lets a player cover the window in any direction. */
export function turnPlayer(
  angle: Angle,
): Pick<CSSStyleDeclaration, "width" | "height" | "transform" | "transformOrigin"> {
  const liesOnSide = angle === 90 || angle === 270;
  return {
    width: liesOnSide ? "100vh" : "100vw",
    height: liesOnSide ? "100vw" : "100vh",
    transformOrigin: angle === 0 ? "" : "0 0",
    transform: turns[angle],
  };
}
