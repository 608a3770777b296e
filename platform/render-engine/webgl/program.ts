/** A linked pair of shaders and the places of its uniforms. */
export class Program {
  private readonly program: WebGLProgram;
  private readonly uniforms = new Map<string, WebGLUniformLocation | null>();

  constructor(
    private readonly gl: WebGL2RenderingContext,
    vertexShader: string,
    fragmentShader: string,
  ) {
    this.program = gl.createProgram();
    const shaders = [
      this.compile(gl.VERTEX_SHADER, vertexShader),
      this.compile(gl.FRAGMENT_SHADER, fragmentShader),
    ];
    gl.linkProgram(this.program);
    for (const shader of shaders) gl.deleteShader(shader);
    // A lost context can't link either, but it says so by its error code.
    if (!gl.getProgramParameter(this.program, gl.LINK_STATUS) && !gl.isContextLost()) {
      throw new Error(`The shaders don't link: ${gl.getProgramInfoLog(this.program)}`);
    }
  }

  use(): void {
    // biome-ignore lint/correctness/useHookAtTopLevel: WebGL's name, no hook
    this.gl.useProgram(this.program);
  }

  uniform(name: string): WebGLUniformLocation | null {
    let location = this.uniforms.get(name);
    if (location === undefined) {
      location = this.gl.getUniformLocation(this.program, name);
      this.uniforms.set(name, location);
    }
    return location;
  }

  destroy(): void {
    this.gl.deleteProgram(this.program);
  }

  private compile(type: GLenum, source: string): WebGLShader {
    const { gl } = this;
    const shader = gl.createShader(type);
    if (!shader) throw new Error("The graphics layer makes no shader");
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(this.program, shader);
    return shader;
  }
}
