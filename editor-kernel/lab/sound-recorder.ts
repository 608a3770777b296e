const processor = `registerProcessor("sound-recorder", class extends AudioWorkletProcessor {
  process([[samples = new Float32Array(128)]]) {
    this.port.postMessage(samples.slice());
    return true;
  }
});`;

/** Records what a node puts out while its audio context runs, as one channel. */
export class SoundRecorder {
  private readonly pieces: Float32Array[] = [];

  private constructor(
    private readonly source: AudioNode,
    private readonly recorder: AudioWorkletNode,
  ) {
    recorder.port.onmessage = ({ data }: MessageEvent<Float32Array>) => this.pieces.push(data);
    source.connect(recorder);
  }

  static async start(source: AudioNode): Promise<SoundRecorder> {
    const address = URL.createObjectURL(new Blob([processor], { type: "text/javascript" }));
    await source.context.audioWorklet.addModule(address);
    URL.revokeObjectURL(address);
    const channels = { channelCount: 1, channelCountMode: "explicit" } as const;
    return new SoundRecorder(
      source,
      new AudioWorkletNode(source.context, "sound-recorder", channels),
    );
  }

  /** Gives what was heard since the start, or since it was last taken. */
  take(): Float32Array {
    const samples = new Float32Array(this.pieces.length * 128);
    for (const [index, piece] of this.pieces.entries()) samples.set(piece, index * 128);
    this.pieces.length = 0;
    return samples;
  }

  stop(): void {
    this.source.disconnect(this.recorder);
    this.recorder.port.close();
  }
}
