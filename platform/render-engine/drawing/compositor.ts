import {
  type Color,
  opacityOf,
  type Placement,
  pictureSize,
  place,
  placeText,
  type Size,
} from "#draft";
import type { PictureAsset, Scene, TextAsset } from "../scene/scene.ts";
import { Background } from "./background.ts";
import type { Brush, Textures } from "./brush.ts";
import type { TextPictures } from "./text-pictures.ts";

/** Draws the frames of a draft. */
export class Compositor<Picture extends Size, Texture extends Size> {
  private readonly background: Background<Texture>;
  private frame: Size = { width: 1, height: 1 };
  private pictures: ReadonlyMap<string, Picture> = new Map();

  constructor(
    private readonly brush: Brush<Texture>,
    private readonly textures: Textures<Picture, Texture>,
    private readonly texts: TextPictures,
  ) {
    this.background = new Background(brush, textures);
  }

  /** Draws the frame of a time from the pictures given by asset id; an asset without one is left out. */
  draw(scene: Scene, seconds: number, pictures: ReadonlyMap<string, Picture>, frame: Size): void {
    this.frame = frame;
    this.pictures = pictures;
    const isShown = ({ played }: { played: { start: number; end: number } }) =>
      scene.times.isShownAt(played, seconds);

    this.brush.begin(frame);
    // Without a clip on the main track there is no frame yet, and the page behind it stays in sight.
    this.brush.fill({ alpha: scene.mainTrack.length > 0 ? 1 : 0 });
    this.drawMainTrack(scene.mainTrack.filter(isShown), seconds);
    for (const clip of scene.subTracks.filter(isShown)) this.drawPicture(clip);
    for (const sticker of scene.stickers.filter(isShown)) this.drawPicture(sticker);
    for (const text of scene.texts.filter(isShown)) this.drawText(text);
    this.textures.endFrame();
  }

  /** Fills the frame with one colour; alpha 0 leaves it see-through. */
  erase(color: Color, frame: Size): void {
    this.brush.begin(frame);
    this.brush.fill(color);
    this.textures.endFrame();
  }

  destroy(): void {
    this.textures.destroy();
    this.brush.destroy();
  }

  /** Clips that overlap are faded into one another. */
  private drawMainTrack([first, ...followers]: PictureAsset[], seconds: number): void {
    if (first) this.drawMainClip(first);
    let end = first?.played.end ?? 0;
    for (const clip of followers) {
      const { start } = clip.played;
      const opacity = Math.min(1, Math.max(0, (seconds - start) / (end - start)));
      const surface = this.textures.surface(`fade to ${clip.id}`, this.frame);
      this.brush.drawOnto(surface, () => {
        this.brush.fill({});
        this.drawMainClip(clip);
      });
      this.brush.drawOverFrame(surface, { opacity });
      end = clip.played.end;
    }
  }

  private drawMainClip(clip: PictureAsset): void {
    if (clip.padding && !this.coversFrame(clip)) {
      this.background.draw(clip.padding, this.frame, {
        clip: () => this.textureOf(clip),
        image: () => {
          const id = `${clip.id}_bg_video`;
          const picture = this.pictures.get(id);
          return picture && this.textures.ofPicture(id, picture);
        },
      });
    }
    this.drawPicture(clip);
  }

  /** Whether a film leaves nothing of its background to see. Stills may be see-through. */
  private coversFrame(clip: PictureAsset): boolean {
    const placement = this.placementOf(clip);
    if (!placement || clip.isStill || opacityOf(clip.transform) < 1) return false;
    const { centerX, centerY, width, height, rotate } = placement;
    const reachesEdges = (center: number, length: number, frameLength: number) =>
      center - length / 2 <= 0.5 && center + length / 2 >= frameLength - 0.5;
    return (
      rotate === 0 &&
      reachesEdges(centerX, width, this.frame.width) &&
      reachesEdges(centerY, height, this.frame.height)
    );
  }

  private drawText(asset: TextAsset): void {
    const { frame } = this;
    const text = this.texts.measure(asset, frame);
    if (text.layout.width === 0) return;
    const texture = this.textures.ofText(asset.id, text, (context) =>
      this.texts.paint(context, asset, text),
    );
    const placement = placeText(text.size, frame, asset.transform);
    const opacity = opacityOf(asset.transform);
    this.brush.draw(texture, placement.rotate ? placement : onWholePixels(placement), {
      opacity,
    });
  }

  private drawPicture(asset: PictureAsset): void {
    const [texture, placement] = [this.textureOf(asset), this.placementOf(asset)];
    if (!texture || !placement) return;
    this.brush.draw(texture, placement, { opacity: opacityOf(asset.transform) });
  }

  /** Where the picture of an asset lies in the frame; nothing without a picture. */
  private placementOf({ id, positioningMethod, transform }: PictureAsset): Placement | undefined {
    const picture = this.pictures.get(id);
    if (!picture) return undefined;
    return place(pictureSize(picture, this.frame, positioningMethod), this.frame, transform);
  }

  private textureOf(asset: PictureAsset): Texture | undefined {
    const picture = this.pictures.get(asset.id);
    return picture && this.textures.ofPicture(asset.id, picture, this.placementOf(asset));
  }
}

/** Keeps letters sharp: each pixel of their picture falls on one of the frame. */
function onWholePixels(placement: Placement): Placement {
  const { centerX, centerY, width, height } = placement;
  return {
    ...placement,
    centerX: Math.round(centerX - width / 2) + width / 2,
    centerY: Math.round(centerY - height / 2) + height / 2,
  };
}
