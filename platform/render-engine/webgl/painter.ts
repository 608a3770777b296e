import type { Color, Placement, Size } from "#draft";
import { BLUR_REACH, type Brush, type DrawingOptions } from "../drawing/brush.ts";
import { Program } from "./program.ts";
import type { FilmColours, Texture } from "./textures.ts";

/** Points across and down that a pixel of a reduced picture is averaged over, at most. */
const MOST_SAMPLES = 8;

const VERTEX_SHADER = `#version 300 es
uniform mat3 u_place;
uniform vec2 u_tiles;
out vec2 v_point;
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  v_point = (corner - 0.5) * u_tiles + 0.5;
  gl_Position = vec4((u_place * vec3(corner, 1.0)).xy, 0.0, 1.0);
}`;

/** The colour of a picture at a point. */
const COLOUR_OF_PICTURE = `
vec4 colourAt(vec2 point) {
  return texture(u_picture, point);
}`;

/** The same for a film, whose brightness and colours lie in textures of their own. */
const COLOUR_OF_FILM = `
uniform sampler2D u_blue;
uniform sampler2D u_red;
uniform mat4x3 u_toRgb;
vec4 colourAt(vec2 point) {
  float brightness = texture(u_picture, point).r;
  vec4 parts = vec4(brightness, texture(u_blue, point).r, texture(u_red, point).r, 1.0);
  return vec4(clamp(u_toRgb * parts, 0.0, 1.0), 1.0);
}`;

// A picture that is made much smaller is averaged over several points, else its details flicker.
const pictureShader = (colour: string) => `#version 300 es
precision highp float;
uniform sampler2D u_picture;
${colour}
uniform vec2 u_pixel;
uniform ivec2 u_samples;
uniform float u_opacity;
in vec2 v_point;
out vec4 color;
void main() {
  vec4 sum = vec4(0.0);
  for (int y = 0; y < u_samples.y; y++) {
    for (int x = 0; x < u_samples.x; x++) {
      vec2 offset = (vec2(x, y) + 0.5) / vec2(u_samples) - 0.5;
      sum += colourAt(v_point + offset * u_pixel);
    }
  }
  color = sum * u_opacity / float(u_samples.x * u_samples.y);
}`;

const BLUR_SHADER = `#version 300 es
precision highp float;
uniform sampler2D u_picture;
uniform vec2 u_step;
uniform float u_deviation;
in vec2 v_point;
out vec4 color;
void main() {
  vec4 sum = vec4(0.0);
  float total = 0.0;
  for (int i = -${BLUR_REACH}; i <= ${BLUR_REACH}; i++) {
    float distance = float(i) / u_deviation;
    float weight = exp(-0.5 * distance * distance);
    sum += weight * texture(u_picture, v_point + float(i) * u_step);
    total += weight;
  }
  color = sum / total;
}`;

/**
 * Draws textures onto the canvas or another texture, with the frame's first row at the bottom, as
 * textures have it too.
 */
export class Painter implements Brush<Texture> {
  private readonly picture: Program;
  private readonly film: Program;
  private readonly blur: Program;
  private readonly framebuffer: WebGLFramebuffer;
  private frame: Size = { width: 1, height: 1 };
  private surface: Texture | undefined;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.picture = new Program(gl, VERTEX_SHADER, pictureShader(COLOUR_OF_PICTURE));
    this.film = new Program(gl, VERTEX_SHADER, pictureShader(COLOUR_OF_FILM));
    this.blur = new Program(gl, VERTEX_SHADER, BLUR_SHADER);
    this.framebuffer = gl.createFramebuffer();
  }

  begin(frame: Size): void {
    const { gl } = this;
    this.frame = frame;
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    gl.activeTexture(gl.TEXTURE0);
    this.switchTo(undefined);
  }

  drawOnto(texture: Texture, draw: () => void): void {
    const outer = this.surface;
    this.switchTo(texture);
    this.fill({ alpha: 0 });
    draw();
    this.switchTo(outer);
  }

  fill({ red = 0, green = 0, blue = 0, alpha = 1 }: Color): void {
    const { gl } = this;
    gl.clearColor(red * alpha, green * alpha, blue * alpha, alpha);
    gl.clear(gl.COLOR_BUFFER_BIT);
  }

  draw(picture: Texture, placement: Placement, options: DrawingOptions = {}): void {
    const { gl, frame } = this;
    const target = this.surface ?? frame;
    const { opacity = 1, tiles = { width: 1, height: 1 } } = options;
    // One pixel of the target as part of the picture.
    const pixelWidth = (tiles.width * frame.width) / target.width / Math.abs(placement.width);
    const pixelHeight = (tiles.height * frame.height) / target.height / Math.abs(placement.height);
    const samplesAcross = samplesFor(pixelWidth * picture.width * picture.density);
    const samplesDown = samplesFor(pixelHeight * picture.height * picture.density);

    const program = this.start(
      picture.colours ? this.film : this.picture,
      picture,
      placement,
      tiles,
    );
    if (picture.colours) this.bindColours(program, picture.colours);
    gl.uniform2f(program.uniform("u_pixel"), pixelWidth, pixelHeight);
    gl.uniform2i(program.uniform("u_samples"), samplesAcross, samplesDown);
    gl.uniform1f(program.uniform("u_opacity"), opacity);
    const wrapping = options.tiles ? gl.REPEAT : gl.CLAMP_TO_EDGE;
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, wrapping);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, wrapping);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }

  drawOverFrame(picture: Texture, options?: DrawingOptions): void {
    this.draw(picture, wholeFrame(this.frame), options);
  }

  drawBlurred(picture: Texture, direction: "across" | "down", deviation: number): void {
    const { gl, frame } = this;
    const program = this.start(this.blur, picture, wholeFrame(frame), { width: 1, height: 1 });
    const across = direction === "across" ? 1 / picture.width : 0;
    const down = direction === "down" ? 1 / picture.height : 0;
    gl.uniform2f(program.uniform("u_step"), across, down);
    gl.uniform1f(program.uniform("u_deviation"), deviation);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }

  destroy(): void {
    this.picture.destroy();
    this.film.destroy();
    this.blur.destroy();
    this.gl.deleteFramebuffer(this.framebuffer);
  }

  private switchTo(surface: Texture | undefined): void {
    const { gl } = this;
    gl.bindFramebuffer(gl.FRAMEBUFFER, surface ? this.framebuffer : null);
    if (surface) {
      const { FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D } = gl;
      gl.framebufferTexture2D(FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D, surface.texture, 0);
    }
    this.surface = surface;
    const { width, height } = surface ?? this.frame;
    gl.viewport(0, 0, width, height);
  }

  private bindColours(program: Program, { blue, red, toRgb }: FilmColours): void {
    const { gl } = this;
    for (const [unit, name, texture] of [
      [1, "u_blue", blue],
      [2, "u_red", red],
    ] as const) {
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.bindTexture(gl.TEXTURE_2D, texture);
      gl.uniform1i(program.uniform(name), unit);
    }
    gl.activeTexture(gl.TEXTURE0);
    gl.uniformMatrix4x3fv(program.uniform("u_toRgb"), false, toRgb);
  }

  private start(program: Program, picture: Texture, placement: Placement, tiles: Size): Program {
    const { gl } = this;
    program.use();
    gl.bindTexture(gl.TEXTURE_2D, picture.texture);
    gl.uniformMatrix3fv(program.uniform("u_place"), false, placeMatrix(placement, this.frame));
    gl.uniform2f(program.uniform("u_tiles"), tiles.width, tiles.height);
    return program;
  }
}

/** A picture's texel is taken as it is until two of them share a pixel. */
function samplesFor(texelsPerPixel: number): number {
  return Math.min(MOST_SAMPLES, Math.max(1, Math.ceil(texelsPerPixel / 2)));
}

function wholeFrame({ width, height }: Size): Placement {
  return { centerX: width / 2, centerY: height / 2, width, height, rotate: 0 };
}

/** Takes a point of the picture, 0 to 1 across and down, to its place on the target, -1 to 1. */
function placeMatrix({ centerX, centerY, width, height, rotate }: Placement, frame: Size) {
  const angle = (rotate * Math.PI) / 180;
  const across = [width * Math.cos(angle), width * Math.sin(angle)] as const;
  const down = [-height * Math.sin(angle), height * Math.cos(angle)] as const;
  const corner = [
    centerX - (across[0] + down[0]) / 2,
    centerY - (across[1] + down[1]) / 2,
  ] as const;
  const [x, y] = [2 / frame.width, 2 / frame.height];
  return [
    across[0] * x,
    across[1] * y,
    0,
    down[0] * x,
    down[1] * y,
    0,
    corner[0] * x - 1,
    corner[1] * y - 1,
    1,
  ];
}
