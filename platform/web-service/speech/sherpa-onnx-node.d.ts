/** The part of the recogniser's package that is used here; it brings no types of its own. */
declare module "sherpa-onnx-node" {
  interface Model {
    sampleRate: number;
    numThreads: 1;
    debug: 0;
  }

  /** Finds where somebody speaks. */
  class Vad {
    constructor(
      settings: Model & {
        sileroVad: {
          model: string;
          threshold: number;
          minSpeechDuration: number;
          minSilenceDuration: number;
          maxSpeechDuration: number;
          windowSize: number;
        };
      },
      bufferSizeInSeconds: number,
    );
    acceptWaveform(samples: Float32Array): void;
    /** Whether somebody speaks at the end of what it has heard. */
    isDetected(): boolean;
    /** Ends the speech that is under way. */
    flush(): void;
    isEmpty(): boolean;
    /** @param isExternal whether the samples may lie in the model's own memory */
    front(isExternal: boolean): { start: number; samples: Float32Array };
    pop(): void;
  }

  interface OfflineStream {
    acceptWaveform(sound: { sampleRate: number; samples: Float32Array }): void;
  }

  class OfflineRecognizer {
    constructor(settings: {
      featConfig: { sampleRate: number; featureDim: number };
      modelConfig: {
        moonshine: { encoder: string; mergedDecoder: string };
        tokens: string;
        numThreads: number;
        provider: "cpu";
        debug: 0;
      };
    });
    createStream(): OfflineStream;
    decode(stream: OfflineStream): void;
    getResult(stream: OfflineStream): { text: string };
  }

  const package: { Vad: typeof Vad; OfflineRecognizer: typeof OfflineRecognizer };
  export default package;
}
