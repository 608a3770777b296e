/*
 * Checks in a real browser where the rotate plugin puts the picture and the whole player, and how
 * its buttons behave. The geometric cases compare computed transforms and bounding boxes with a
 * player of 640 by 360. The others go through the button objects and the player's events, as the
 * control bar would.
 */
import { expect, test, vi } from "vitest";
import { ControlsPlugin } from "../../controls/controls-plugin.tsx";
import { showPlayer } from "../../testing/show-player.ts";
import { WebPlayer } from "../../web-player.ts";
import { RotatePlugin } from "./rotate-plugin.ts";

/** Where the browser draws the upper left corner of an element's own picture, and the one beside it. */
function corners(element: HTMLElement, container: HTMLElement) {
  const { transform, transformOrigin } = getComputedStyle(element);
  // The matrix is applied below without moving to another origin first, so the results hold just
  // for an origin at the upper left corner.
  expect(transformOrigin).toMatch(/^0px 0px/);
  const matrix = new DOMMatrix(transform);
  const at = (x: number, y: number) => {
    const point = matrix.transformPoint({ x: x + element.offsetLeft, y: y + element.offsetTop });
    return [Math.round(point.x), Math.round(point.y)];
  };
  // This box is measured after the transform, so a picture on its side must have the container's
  // width and height here, not swapped.
  const { width, height } = element.getBoundingClientRect();
  const box = container.getBoundingClientRect();
  expect([width, height].map(Math.round)).toEqual([box.width, box.height]);
  // Two corners are enough to tell turning from mirroring. At 90° the upper edge runs down the
  // right side, from (640, 0) to (640, 360); mirrored, it runs up the same side.
  return [at(0, 0), at(element.offsetWidth, 0)];
}

// Angle, mirroring, then where the upper left and upper right corners of the picture end up.
test.each([
  [
    0,
    false,
    [
      [0, 0],
      [640, 0],
    ],
  ],
  [
    0,
    true,
    [
      [640, 0],
      [0, 0],
    ],
  ],
  [
    90,
    false,
    [
      [640, 0],
      [640, 360],
    ],
  ],
  [
    90,
    true,
    [
      [640, 360],
      [640, 0],
    ],
  ],
  [
    180,
    false,
    [
      [640, 360],
      [0, 360],
    ],
  ],
  [
    180,
    true,
    [
      [0, 360],
      [640, 360],
    ],
  ],
  [
    270,
    false,
    [
      [0, 360],
      [0, 0],
    ],
  ],
  [
    270,
    true,
    [
      [0, 0],
      [0, 360],
    ],
  ],
] as const)(
  "a picture turned by %s° (mirrored: %s) covers the player",
  (angle, isMirror, places) => {
    const { player, plugin, container } = showPlayer(RotatePlugin);
    plugin.isMirror = isMirror;
    plugin.innerRotate = angle;
    const video = player.video ?? expect.unreachable();
    expect(corners(video, container)).toEqual(places);
  },
);

test("a film on its side still covers the player after a change of size", async () => {
  const { player, plugin, container } = showPlayer(RotatePlugin);
  plugin.innerRotate = 90;
  container.style.width = "500px";
  // Polled, because the picture may follow the new size a little later than the style is set.
  await expect.poll(() => player.video?.getBoundingClientRect().width).toBeCloseTo(500, 1);
  expect(player.video?.getBoundingClientRect().height).toBeCloseTo(360, 1);
});

test("buttons turn and mirror, and tell the control bar", () => {
  // Buttons in the bar depend on the platform: "pc" yields one in this browser, "mobile" doesn't.
  // The three menu entries come without being asked for.
  const { plugin } = showPlayer(RotatePlugin, {
    plugins: { RotatePlugin: { showInPlayBar: { clockwise: "pc", mirror: "mobile" } } },
  });
  const buttons = plugin.controlsSoltBtns;
  expect(buttons.map(({ role }) => role)).toEqual([
    "rotate-counter-clockwise-context-menu",
    "rotate-clockwise-context-menu",
    "mirror-context-menu",
    "rotate-clockwise-btn",
  ]);
  const [counterClockwise, clockwise, mirror] = buttons;
  expect(clockwise?.getText?.()).toBe("顺时针旋转画面");
  // Four clicks make a full turn, so the angle returns to 0 rather than reaching 360.
  const angles = [0, 1, 2, 3].map(() => {
    clockwise?.onClick?.();
    return plugin.innerRotate;
  });
  expect(angles).toEqual([90, 180, 270, 0]);
  // One step back from 0 gives 270, not -90.
  counterClockwise?.onClick?.();
  expect(plugin.innerRotate).toBe(270);

  const hear = vi.fn();
  mirror?.callback?.add(hear);
  mirror?.onClick?.();
  expect(hear).toHaveBeenCalledWith(true);
  expect(mirror?.getChecked?.()).toBe(true);
  // An angle that isn't a quarter turn is ignored, and the former one stays.
  plugin.innerRotate = 45;
  expect(plugin.innerRotate).toBe(270);
});

test("films to look around in aren't turned, the next ones are", async () => {
  // Registered just while the player is made: this player gets its controls, and later tests
  // don't.
  WebPlayer.register(ControlsPlugin);
  const { player, plugin, container } = showPlayer(RotatePlugin);
  WebPlayer.deregister(ControlsPlugin);
  plugin.isMirror = true;
  plugin.innerRotate = 90;
  // A manifest with this stereoType takes back turning and mirroring and removes the buttons.
  player.emit("manifestparsed", { levels: [], currentLevel: 0, stereoType: 1 });
  expect(plugin).toMatchObject({ isMirror: false, innerRotate: 0, controlsSoltBtns: [] });
  // Any change of source lifts the ban, even one to an empty address.
  player.src = "";
  expect(plugin.controlsSoltBtns).toHaveLength(3);
  const picture = player.videoInteractiveLayer ?? expect.unreachable();
  // Opens the menu anew on each poll, since its content may not be drawn right after the event.
  const openMenu = () => {
    picture.dispatchEvent(new MouseEvent("contextmenu", { bubbles: true }));
    return container.querySelector(".vesk-context-menu")?.textContent;
  };
  await expect.poll(openMenu).toContain("镜像画面");
});

test("the whole player covers the window in any direction", () => {
  const { plugin, container } = showPlayer(RotatePlugin);
  // Fixed at the corner of the window, so that a correct turn gives a box starting at 0, 0.
  Object.assign(container.style, { position: "fixed", top: "0", left: "0" });
  // 0 comes last, so the way back from a turned player is checked too.
  for (const angle of [90, 180, 270, 0]) {
    plugin.outerRotate = angle;
    const { left, top, width, height } = container.getBoundingClientRect();
    const box = [left, top, width, height].map(Math.round);
    // At 90° and 270° this holds only if width and height were swapped before turning.
    expect(box).toEqual([0, 0, innerWidth, innerHeight]);
  }
});
