import type { Size } from "#draft";

interface PictureSize extends Size {
  /** Texels for each of the picture's pixels, across and down: below 1 for a reduced picture. */
  density: number;
}

export interface Texture extends PictureSize {
  readonly texture: WebGLTexture;
  /** Present when `texture` holds brightness only. */
  readonly colours?: FilmColours;
}

/** The colours of a film's picture, which its brightness lacks. */
export interface FilmColours {
  readonly blue: WebGLTexture;
  readonly red: WebGLTexture;
  /** Brings brightness, blue and red, from 0 to 1, to red, green and blue; a 4 by 3 matrix by columns. */
  readonly toRgb: readonly number[];
}

interface HeldTexture extends Texture {
  /** Stands for the pixels that were uploaded last. */
  content: unknown;
  isUsed: boolean;
}

/** Fills the bound texture with a picture, colours premultiplied. */
export function uploadPicture(gl: WebGL2RenderingContext, picture: TexImageSource): void {
  gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture);
}

/** Textures by their names. */
export class TextureStore {
  private readonly held = new Map<string, HeldTexture>();

  constructor(private readonly gl: WebGL2RenderingContext) {}

  /**
   * The texture with this name. `upload` fills it, bound, unless it holds this content already or was
   * used in this frame; undefined stands for pixels that may be new in each frame.
   */
  get(name: string, size: PictureSize, content: unknown, upload: () => void): Texture {
    const { gl } = this;
    const texture = this.held.get(name) ?? this.create(name);
    const mayBeOld = !texture.isUsed && (content === undefined || texture.content !== content);
    texture.isUsed = true;
    if (mayBeOld) {
      gl.bindTexture(gl.TEXTURE_2D, texture.texture);
      upload();
      Object.assign(texture, size, { content });
    }
    return texture;
  }

  /** Frees the textures that were not asked for since the last call. */
  freeUnused(): void {
    for (const [name, texture] of this.held) {
      if (!texture.isUsed) {
        this.gl.deleteTexture(texture.texture);
        this.held.delete(name);
      }
      texture.isUsed = false;
    }
  }

  destroy(): void {
    for (const { texture } of this.held.values()) this.gl.deleteTexture(texture);
    this.held.clear();
  }

  private create(name: string): HeldTexture {
    const { gl } = this;
    const texture = gl.createTexture();
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
    const held = { texture, width: 0, height: 0, density: 1, content: undefined, isUsed: false };
    this.held.set(name, held);
    return held;
  }
}
