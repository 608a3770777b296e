/*
 * Draws packed frames with WebGL: one rectangle, one texture and a fragment shader that takes
 * colour from one part of the frame and alpha from another. `drawFrame` calls `begin` for the
 * first frame, which sets the lasting state of the context; later frames just upload the picture,
 * set the uniforms and draw. `drawing` carries that state between calls, and `forget` and
 * `destroy` differ in whether a later frame may start afresh.
 */
import { AlphaRenderer, type Frame } from "./alpha-renderer.ts";
import type { Size } from "./packed-frame.ts";

const TAG = "renderer-webgl";
const ENOUGH_DATA = 4;

const VERTEX_SHADER = `
attribute vec2 corner;
varying vec2 place;
void main() {
  place = (corner + 1.0) / 2.0;
  gl_Position = vec4(corner, 0.0, 1.0);
}`;

/**
 * `place` is 0 at the lower left of the picture, as in the texture. Where its two pictures meet, a
 * texture gives a blend of both, so what is read stays a little off.
 */
const FRAGMENT_SHADER = `
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 place;
uniform sampler2D frame;
uniform vec2 distance;
uniform int layout;
void main() {
  vec2 seam = layout == 2 ? vec2(2.0 / 3.0, 0.5) : vec2(0.5, 0.0);
  vec2 colourPlace = vec2(place.x * seam.x, place.y);
  vec2 alphaPlace = mix(seam, vec2(1.0), place);
  colourPlace.x = min(colourPlace.x, seam.x - distance.x);
  alphaPlace = max(alphaPlace, seam + distance);
  gl_FragColor = vec4(texture2D(frame, colourPlace).rgb, texture2D(frame, alphaPlace).r);
}`;
/** In pixels of the frame. */
const SEAM_DISTANCE = 0.5;

interface Drawing {
  gl: WebGLRenderingContext;
  program: WebGLProgram;
  corners: WebGLBuffer;
  texture: WebGLTexture;
  layout: WebGLUniformLocation | null;
  distance: WebGLUniformLocation | null;
}

export class AlphaRendererWebgl extends AlphaRenderer {
  /**
   * Made with the first frame: a browser keeps few contexts at a time, and most players never show a
   * see-through film. Null when it can't be made.
   */
  private drawing: Drawing | null | undefined;

  protected drawFrame(frame: Frame, size: Size): boolean {
    // `undefined` means not tried yet and `null` failed or destroyed, so a failure isn't tried
    // again with every frame.
    if (this.drawing === undefined) this.drawing = this.begin();
    if (!this.drawing) return false;
    if (frame instanceof HTMLVideoElement && frame.readyState < ENOUGH_DATA) return false;

    const { gl, layout, distance } = this.drawing;
    // `place` may resize the canvas, so the viewport is set after it.
    const { x, y, width, height } = this.place(size);
    gl.viewport(x, y, width, height);
    // 2 puts the colour in the left two thirds and the alpha in the upper half of the last third;
    // 1 splits the frame down the middle.
    gl.uniform1i(layout, this.context.type === "2:1" ? 2 : 1);
    // Texture places run from 0 to 1, so half a pixel of a frame 1000 wide is 0.5 / 1000 = 0.0005.
    gl.uniform2f(distance, SEAM_DISTANCE / size.width, SEAM_DISTANCE / size.height);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, frame);
    // Clears the whole canvas, whatever the viewport, so the margins around the picture are
    // see-through.
    gl.clear(gl.COLOR_BUFFER_BIT);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
    gl.finish();
    return true;
  }

  /**
   * The objects of a lost context are worthless, so they're dropped without deleting, and the next
   * frame calls `begin` again.
   */
  override forget(): void {
    this.drawing = undefined;
  }

  clean(): void {
    this.drawing?.gl.clear(this.drawing.gl.COLOR_BUFFER_BIT);
  }

  destroy(): void {
    if (this.drawing) {
      const { gl, corners, texture, program } = this.drawing;
      gl.deleteBuffer(corners);
      gl.deleteTexture(texture);
      gl.deleteProgram(program);
      giveUp(gl);
    }
    // `null` rather than `undefined`, so a late `draw` can't begin again.
    this.drawing = null;
  }

  private begin(): Drawing | null {
    const { view, logger } = this.context;
    // The buffer is preserved so that a still picture can be read back after it was shown.
    const gl = view.getContext("webgl", {
      preserveDrawingBuffer: true,
      // The colours of the film aren't multiplied by its alpha.
      premultipliedAlpha: false,
    });
    if (!gl) {
      logger.e(TAG, "init error gl null.");
      return null;
    }
    const program = createProgram(gl);
    if (program) return prepareDrawing(gl, program);
    logger.e(TAG, "init error program null.");
    giveUp(gl);
    return null;
  }
}

const giveUp = (gl: WebGLRenderingContext) => gl.getExtension("WEBGL_lose_context")?.loseContext();

function prepareDrawing(gl: WebGLRenderingContext, program: WebGLProgram): Drawing {
  // biome-ignore lint/correctness/useHookAtTopLevel: WebGL's, not React's
  gl.useProgram(program);

  const corners = gl.createBuffer();
  gl.bindBuffer(gl.ARRAY_BUFFER, corners);
  // Lower left, lower right, upper left, upper right: a strip of two triangles that fills the
  // viewport.
  gl.bufferData(gl.ARRAY_BUFFER, Float32Array.of(-1, -1, 1, -1, -1, 1, 1, 1), gl.STATIC_DRAW);
  const corner = gl.getAttribLocation(program, "corner");
  gl.enableVertexAttribArray(corner);
  gl.vertexAttribPointer(corner, 2, gl.FLOAT, false, 0, 0);

  const texture = gl.createTexture();
  gl.bindTexture(gl.TEXTURE_2D, texture);
  // WebGL 1 samples a texture whose sides aren't powers of two only with clamped edges and no
  // mipmaps, and film frames seldom have such sides.
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
  // Pictures come top row first, while texture rows count from the bottom.
  gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, true);
  gl.clearColor(0, 0, 0, 0);
  const layout = gl.getUniformLocation(program, "layout");
  const distance = gl.getUniformLocation(program, "distance");
  return { gl, program, corners, texture, layout, distance };
}

function createProgram(gl: WebGLRenderingContext): WebGLProgram | undefined {
  const vertex = compile(gl, gl.VERTEX_SHADER, VERTEX_SHADER);
  const fragment = compile(gl, gl.FRAGMENT_SHADER, FRAGMENT_SHADER);
  const program = gl.createProgram();
  if (!vertex || !fragment) return undefined;
  gl.attachShader(program, vertex);
  gl.attachShader(program, fragment);
  gl.linkProgram(program);
  // They live on as long as the program does.
  gl.deleteShader(vertex);
  gl.deleteShader(fragment);
  if (gl.getProgramParameter(program, gl.LINK_STATUS)) return program;
  console.error(`Error in program linking:${gl.getProgramInfoLog(program)}`);
  gl.deleteProgram(program);
  return undefined;
}

function compile(gl: WebGLRenderingContext, type: number, source: string): WebGLShader | undefined {
  const shader = gl.createShader(type);
  if (!shader) return undefined;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  // Compiling doesn't throw; the status has to be asked for.
  if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return shader;
  console.error(`*** Error compiling shader '${source}':${gl.getShaderInfoLog(shader)}`);
  gl.deleteShader(shader);
  return undefined;
}
