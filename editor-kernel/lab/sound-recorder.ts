/** Runs on the audio thread and sends what it gets to the page. */
const PROCESSOR = `registerProcessor("sound-recorder", class extends AudioWorkletProcessor {
  process([[samples = new Float32Array(128)]]) {
    this.port.postMessage(samples.slice());
    return true;
  }
});`;

/** Records what a node puts out while its audio context runs, as one channel. */
export class SoundRecorder {
  private pieces: Float32Array[] = [];

  private constructor(
    source: AudioNode,
    private readonly node: AudioWorkletNode,
  ) {
    node.port.onmessage = ({ data }: MessageEvent<Float32Array>) => this.pieces.push(data);
    source.connect(node);
  }

  static async start(source: AudioNode): Promise<SoundRecorder> {
    const { context } = source;
    const address = URL.createObjectURL(new Blob([PROCESSOR], { type: "text/javascript" }));
    await context.audioWorklet.addModule(address);
    URL.revokeObjectURL(address);
    const oneChannel = { channelCount: 1, channelCountMode: "explicit" } as const;
    return new SoundRecorder(source, new AudioWorkletNode(context, "sound-recorder", oneChannel));
  }

  /** What was heard since it was last taken. */
  take(): Recording {
    const samples = this.pieces.flatMap((piece) => [...piece]);
    this.pieces = [];
    return { samples, sampleRate: this.node.context.sampleRate };
  }
}

export interface Recording {
  samples: readonly number[];
  sampleRate: number;
}
