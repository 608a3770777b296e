/*
 * Uploads the three planes of a picture as textures and lets a shader turn them into colours on
 * two triangles. The helper keeps the latest picture and supplies the colour matrix, while
 * rotation is a matrix for the vertices and the fitting mode is a choice of viewport. The program
 * is built with the first drawn picture and again after the context was lost. As the helper is
 * updated before anything is drawn, a picture that arrives during a loss is shown once the context
 * is back.
 */
import type { Logger } from "#logging";
import { CanvasContextType, type ColorInfo } from "#player/base";
import type { YuvFormat, YuvFrame, YuvPlane } from "#player/pipeline";
import { loseContext, setDrawingBufferColorSpace } from "../../canvas/canvas-utils.ts";
import { PictMode } from "../../canvas/pict-mode.ts";
import type { ColorMatrix, DecConfig, DrawData, FrameSink } from "../../contracts.ts";
import { FRAGMENT_SHADER, VERTEX_SHADER } from "./shaders.ts";
import { Yuv2RgbHelper } from "./yuv2rgb-helper.ts";

const TAG = "webgl-frame";

/** Two triangles that cover the canvas. */
const quad = [-1, -1, 1, -1, -1, 1, -1, 1, 1, -1, 1, 1];
/**
 * Two numbers a corner: 12 / 2 = 6 corners, three for each triangle.
 */
const VERTICES = quad.length / 2;

/**
 * In the order of the planes y, u and v. The index picks the name, the texture and the texture
 * unit alike.
 */
const textureNames = ["uTextureY", "uTextureCb", "uTextureCr"] as const;
/**
 * The order counts: buildProgram() fills the first buffer with the quad, and render() fills the
 * other two with texture positions.
 */
const attributeNames = ["aPosition", "aLumaPosition", "aChromaPosition"] as const;

interface Program {
  program: WebGLProgram;
  shaders: WebGLShader[];
  textures: WebGLTexture[];
  attributes: { location: number; buffer: WebGLBuffer }[];
  uniform(name: string): WebGLUniformLocation | null;
}

/** Draws pictures by the graphics processor. */
export class WebglFrame implements FrameSink {
  readonly type = CanvasContextType.webgl;
  readonly ready = true;
  private readonly helper: Yuv2RgbHelper;
  /**
   * Undefined until the first picture is drawn and after a loss. That also marks the texture
   * positions as not yet filled.
   */
  private program: Program | undefined;
  private pictMode = PictMode.cover;
  /**
   * Its abort takes both context listeners off the canvas at once.
   */
  private readonly listening = new AbortController();

  constructor(
    private readonly logger: Logger,
    private readonly gl: WebGLRenderingContext,
    config?: Pick<DecConfig, "preferCanvasColorSpace">,
  ) {
    this.helper = new Yuv2RgbHelper(logger, config);
    setDrawingBufferColorSpace(gl, this.helper.preferCanvasColorSpace);
    this.watchContext();
  }

  get drawData(): DrawData {
    return this.helper.drawData;
  }

  /** The browser has taken the context away. The last picture waits until it is back. */
  get isLost(): boolean {
    return this.gl.isContextLost();
  }

  get preferCanvasColorSpace(): PredefinedColorSpace | undefined {
    return this.helper.preferCanvasColorSpace;
  }

  drawFrame(picture: YuvFrame, colorInfo?: ColorInfo, rotation = 0): undefined {
    const { program, drawData } = this;
    const { format } = picture;
    const before = drawData.buffer?.format;
    // Compared before the helper takes the new picture in. A fresh program has empty position
    // buffers, so it counts as a change even if the sizes are equal.
    const isSame = program !== undefined && hasSameGeometry(format, before);
    const matrix = this.helper.update(picture, colorInfo, rotation);
    // The helper already has the picture at this point, and the restored context draws it from
    // there.
    if (this.isLost) return;
    // What it leaves free shall not show the picture before.
    if (!isSame || !hasSameArea(format, before)) this.clear();
    this.render(picture, matrix, isSame);
  }

  setPictMode(mode: PictMode): void {
    if (mode === this.pictMode) return;
    this.pictMode = mode;
    // drawFrame() sees the same picture with the same area and wouldn't clear by itself, so a
    // smaller viewport would leave the old edges standing.
    this.clear();
    this.drawAgain();
  }

  updatePreferCanvasColorSpace(colorSpace?: PredefinedColorSpace): boolean {
    setDrawingBufferColorSpace(this.gl, colorSpace);
    return this.helper.updatePreferCanvasColorSpace(colorSpace);
  }

  clear(): void {
    const { gl } = this;
    gl.viewport(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
    // Fully transparent, so the page shows through wherever the viewport leaves the canvas free.
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT);
  }

  destroy(): void {
    const { gl, program } = this;
    // Comes before the context is given up, so that this wanted loss isn't logged and handled like
    // a failure.
    this.listening.abort();
    if (program) {
      for (const { location, buffer } of program.attributes) {
        gl.disableVertexAttribArray(location);
        gl.deleteBuffer(buffer);
      }
      for (const texture of program.textures) gl.deleteTexture(texture);
      for (const shader of program.shaders) gl.deleteShader(shader);
      gl.deleteProgram(program.program);
      this.program = undefined;
    }
    loseContext(gl);
    this.helper.destroy();
  }

  private render(picture: YuvFrame, matrix: ColorMatrix, hasSameGeometry: boolean): void {
    const { gl, helper } = this;
    const { format, y, u, v } = picture;
    // If building throws, nothing is stored, and the next picture tries again from the start.
    this.program ??= this.buildProgram();
    const { program, textures, attributes, uniform } = this.program;
    if (!hasSameGeometry) {
      const [, luma, chroma] = attributes;
      this.fillTexturePositions(luma.buffer, format.width / texelsOf(y));
      // The u and v planes share these positions, so both need the same stride.
      this.fillTexturePositions(chroma.buffer, format.chromaWidth / texelsOf(u));
    }
    // biome-ignore lint/correctness/useHookAtTopLevel: WebGL's name, no hook
    gl.useProgram(program);
    this.setViewport(format);
    [y, u, v].forEach((plane, index) => {
      gl.activeTexture(gl.TEXTURE0 + index);
      gl.bindTexture(gl.TEXTURE_2D, textures[index]);
      this.uploadPlane(plane, index === 0 ? format.height : format.chromaHeight);
      gl.uniform1i(uniform(textureNames[index]), index);
    });
    // Without a description the one before counts.
    const transfer = helper.colorInfo?.transferCharacteristics;
    if (transfer !== undefined) gl.uniform1i(uniform("uColorTrc"), transfer);
    gl.uniform1i(uniform("uBitsPerPixel"), y.bits);
    gl.uniformMatrix3fv(uniform("uMatrix"), false, getRotMatrix(this.drawData.rotation));
    // The first three numbers are the offsets added to y, u and v. The nine after them reach the
    // shader as columns, and it takes the dot product with each, so every run of three makes one
    // of red, green and blue.
    gl.uniform3fv(uniform("uColorCovYOffset"), matrix.slice(0, 3));
    gl.uniformMatrix3fv(uniform("uColorConversion"), false, matrix.slice(3));
    for (const { location, buffer } of attributes) {
      // vertexAttribPointer() ties the attribute to the buffer bound at that moment, so the
      // binding must come first.
      gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
      gl.enableVertexAttribArray(location);
      gl.vertexAttribPointer(location, 2, gl.FLOAT, false, 0, 0);
    }
    gl.drawArrays(gl.TRIANGLES, 0, VERTICES);
    gl.finish();
  }

  private drawAgain(): void {
    const { buffer, colorInfo, rotation } = this.drawData;
    if (buffer) this.drawFrame(buffer, colorInfo, rotation);
  }

  /** Browsers take a context away when the graphics processor fails, and may bring it back. */
  private watchContext(): void {
    const { gl, logger } = this;
    const { signal } = this.listening;
    const { canvas } = gl;
    const onLost = (event: Event) => {
      logger.w(TAG, "context lost");
      // The objects of a lost context are of no use to the restored one. Without a program the
      // next drawing builds them all anew and fills the positions again.
      this.program = undefined;
      // Else it never comes back.
      event.preventDefault();
    };
    canvas.addEventListener("webglcontextlost", onLost, { signal });
    const onRestored = () => {
      // Set again before the picture is redrawn, so that it appears in the wanted colour space.
      setDrawingBufferColorSpace(gl, this.preferCanvasColorSpace);
      this.drawAgain();
    };
    canvas.addEventListener("webglcontextrestored", onRestored, { signal });
  }

  private buildProgram(): Program {
    const { gl } = this;
    const program = gl.createProgram();
    const shaders = [
      compile(gl, gl.VERTEX_SHADER, "vertex", VERTEX_SHADER),
      compile(gl, gl.FRAGMENT_SHADER, "fragment", FRAGMENT_SHADER),
    ];
    for (const shader of shaders) gl.attachShader(program, shader);
    gl.linkProgram(program);
    if (!gl.getProgramParameter(program, gl.LINK_STATUS))
      throw new Error(`GL program linking failed: ${gl.getProgramInfoLog(program)}`);
    // Rows are taken as they lie in memory. With WebGL's default of 4, a row of 90 bytes would be
    // expected to fill 92, and each row would slip further. Set here because a restored context
    // starts from the defaults.
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 1);
    const locations = new Map<string, WebGLUniformLocation | null>();
    const built: Program = {
      program,
      shaders,
      textures: textureNames.map(() => gl.createTexture()),
      attributes: attributeNames.map((name) => ({
        location: gl.getAttribLocation(program, name),
        buffer: gl.createBuffer(),
      })),
      // Works without `this`, since render() takes it out of the object. A name that the program
      // doesn't use gives null, which WebGL's uniform calls ignore.
      uniform(name) {
        const location = locations.get(name) ?? gl.getUniformLocation(program, name);
        locations.set(name, location);
        return location;
      },
    };
    gl.bindBuffer(gl.ARRAY_BUFFER, built.attributes[0].buffer);
    gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(quad), gl.STATIC_DRAW);
    return built;
  }

  /** `part` of the texture's width shows the picture; its first row is the picture's upper one. */
  private fillTexturePositions(buffer: WebGLBuffer, part: number): void {
    const { gl } = this;
    // Even places are x and run from 0 to `part`; odd ones are y and are flipped, so 1 at the top
    // becomes 0. With a part of 0.9375, the right edge of the canvas shows the texture at 0.9375
    // and the padding beyond stays out of sight.
    const positions = quad.map((place, index) =>
      index % 2 === 0 ? ((place + 1) / 2) * part : (1 - place) / 2,
    );
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
    gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(positions), gl.STATIC_DRAW);
  }

  private uploadPlane(plane: YuvPlane, rows: number): void {
    const { gl } = this;
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
    const format = plane.bits > 8 ? gl.LUMINANCE_ALPHA : gl.LUMINANCE;
    // A monochrome picture has no chroma, but a texture must have a texel.
    const isEmpty = rows === 0;
    // Two bytes are enough for the single texel in either format.
    const bytes = isEmpty ? new Uint8Array(2) : plane.bytes;
    const width = isEmpty ? 1 : texelsOf(plane);
    const height = isEmpty ? 1 : rows;
    // The texture is as wide as the stride, so the plane must hold at least stride times rows
    // bytes, or WebGL refuses the upload.
    gl.texImage2D(
      ...([gl.TEXTURE_2D, 0, format, width, height, 0, format, gl.UNSIGNED_BYTE, bytes] as const),
    );
  }

  private setViewport({ displayWidth: w, displayHeight: h }: YuvFormat): void {
    const { gl, pictMode } = this;
    const { drawingBufferWidth: cw, drawingBufferHeight: ch } = gl;
    if (pictMode === PictMode.fill) {
      gl.viewport(0, 0, cw, ch);
      return;
    }
    // Contain keeps the display size as it is and centres it, so that size must already fit the
    // canvas. Cover enlarges it: 320 by 180 on 900 by 180 gives a scale of 900 / 320 = 2.8125 and
    // a height of 506.25. The lower edge then lies at about -163, and what sticks out is cut off.
    const isWide = cw / ch > w / h;
    let scale = 1;
    if (pictMode !== PictMode.contain) scale = isWide ? cw / w : ch / h;
    gl.viewport((cw - w * scale) / 2, (ch - h * scale) / 2, w * scale, h * scale);
  }
}

function hasSameGeometry(a: YuvFormat, b: YuvFormat | undefined): boolean {
  return (
    a.width === b?.width &&
    a.height === b.height &&
    a.chromaWidth === b.chromaWidth &&
    a.chromaHeight === b.chromaHeight
  );
}

/**
 * Kept apart from the geometry, as a new display size calls for clearing but not for new texture
 * positions.
 */
function hasSameArea(a: YuvFormat, b: YuvFormat | undefined): boolean {
  return a.displayWidth === b?.displayWidth && a.displayHeight === b.displayHeight;
}

/** In a row, those beyond the picture included; at least one. */
function texelsOf({ stride, bits }: YuvPlane): number {
  // A stride is counted in bytes, and deeper samples take two: 4096 bytes at 10 bits are 2048
  // texels. A picture 1920 wide then fills 1920 / 2048 = 0.9375 of a row.
  return Math.max(1, stride / (bits > 8 ? 2 : 1));
}

/** Column by column. */
function getRotMatrix(rotation: number): number[] {
  switch (rotation) {
    case 90:
      // Turns clockwise, as x becomes y and y becomes -x: the upper left corner (-1, 1) goes to
      // (1, 1), the upper right. Angles not listed here are drawn unturned.
      return [0, -1, 0, 1, 0, 0, 0, 0, 1];
    case 180:
      return [-1, 0, 0, 0, -1, 0, 0, 0, 1];
    case 270:
      return [0, 1, 0, -1, 0, 0, 0, 0, 1];
    default:
      return [1, 0, 0, 0, 1, 0, 0, 0, 1];
  }
}

function compile(
  gl: WebGLRenderingContext,
  type: GLenum,
  name: string,
  source: string,
): WebGLShader {
  const shader = gl.createShader(type);
  if (!shader) throw new Error(`GL shader compilation for ${name} failed: no shader`);
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  // Compiling doesn't throw by itself, so the status is asked for and the driver's log goes into
  // the error.
  if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS))
    throw new Error(`GL shader compilation for ${name} failed: ${gl.getShaderInfoLog(shader)}`);
  return shader;
}
