import {
  type Color,
  type EngineGraphics,
  opacityOf,
  pictureSize,
  place,
  type Size,
} from "#editor-kernel/contract";
import type { Picture } from "../engineObjects.ts";
import type { PictureAsset, Scene } from "../scene.ts";
import { Painter } from "./painter.ts";
import { type Texture, Textures } from "./textures.ts";

/** Draws the frames of a draft with one WebGL context. */
export class Compositor {
  private readonly painter: Painter;
  private readonly textures: Textures;
  private frame: Size = { width: 1, height: 1 };
  private pictures: ReadonlyMap<string, Picture> = new Map();

  constructor(
    readonly gl: WebGL2RenderingContext,
    private readonly graphics: EngineGraphics,
  ) {
    this.painter = new Painter(gl);
    this.textures = new Textures(gl);
  }

  /** Draws the frame of a time from the pictures given by asset id; an asset without one is left out. */
  draw(scene: Scene, seconds: number, pictures: ReadonlyMap<string, Picture>, frame: Size): void {
    this.frame = frame;
    this.pictures = pictures;
    const isShown = ({ played }: { played: { start: number; end: number } }) =>
      scene.times.isShownAt(played, seconds);

    this.painter.begin(frame);
    this.painter.fill({});
    for (const clip of scene.mainTrack.filter(isShown)) this.drawPicture(clip);
    for (const clip of scene.subTracks.filter(isShown)) this.drawPicture(clip);
    for (const sticker of scene.stickers.filter(isShown)) this.drawPicture(sticker);
    this.textures.endFrame();
  }

  /** Fills the frame with one colour; alpha 0 leaves it see-through. */
  erase(color: Color, frame: Size): void {
    this.painter.begin(frame);
    this.painter.fill(color);
    this.textures.endFrame();
  }

  destroy(): void {
    this.textures.destroy();
    this.painter.destroy();
  }

  private drawPicture({ id, positioningMethod, transform }: PictureAsset): void {
    const texture = this.textureOf(id);
    if (!texture) return;
    const natural = pictureSize(texture, this.frame, positioningMethod);
    const opacity = opacityOf(transform);
    this.painter.draw(texture, place(natural, this.frame, transform), { opacity });
  }

  private textureOf(id: string): Texture | undefined {
    const source = this.pictures.get(id)?.source;
    if (!source) return undefined;
    const content = source.isVideoElement ? undefined : source.source;
    return this.textures.get(id, source, content, () => source.upload(this.graphics));
  }
}
