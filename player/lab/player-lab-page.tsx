import { useEffect, useMemo, useRef, useState } from "react";
import { CanvasContextType, Events, type KernelOptions, VeskPlayerKernel } from "#player/kernel";
import { Button, Input, ToggleGroup, ToggleGroupItem } from "#ui";
import { Option } from "./option.tsx";
import { PhoneFrame } from "./phone-frame.tsx";
import { sampleAddress, samples } from "./samples.ts";
import { ViewSection } from "./view-section.tsx";

interface Source {
  src: string | File;
}

interface Tracks {
  levels: string[];
  audio: string[];
  subtitles: string[];
}

const noTracks: Tracks = { levels: [], audio: [], subtitles: [] };

/** A player for any address or file, and all that it tells, for whoever works on it. */
export function PlayerLabPage() {
  const [address, setAddress] = useState(() => sampleAddress("film.mp4"));
  // An object, so that the same address can be loaded again.
  const [source, setSource] = useState<Source>();
  const [nativeFirst, setNativeFirst] = useState(false);
  const [adaptive, setAdaptive] = useState(true);
  const [isPhone, setPhone] = useState(false);
  const [isBare, setBare] = useState(false);
  const [mainThreadDecoding, setMainThreadDecoding] = useState(false);
  const [mainThreadRendering, setMainThreadRendering] = useState(false);
  const [is2d, setIs2d] = useState(false);
  const config = useMemo(() => {
    const preferCanvasType = is2d ? CanvasContextType.canvas2d : undefined;
    return { nativeFirst, mainThreadDecoding, mainThreadRendering, preferCanvasType };
  }, [nativeFirst, mainThreadDecoding, mainThreadRendering, is2d]);
  const options = { ...config, adaptive };

  if (isPhone)
    return (
      <main className="flex flex-col items-start gap-4 p-12 text-sm">
        <Option label="Phone" value={isPhone} onChange={setPhone} />
        <PhoneFrame />
      </main>
    );

  return (
    <main className="flex flex-col items-start gap-4 p-12 text-sm">
      <form
        className="flex w-full max-w-4xl items-center gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          setSource({ src: address });
        }}
      >
        <Input
          aria-label="Address or manifest"
          value={address}
          onChange={(event) => setAddress(event.target.value)}
        />
        <Button type="submit">Load</Button>
        <input
          aria-label="File"
          type="file"
          onChange={({ target }) => {
            const src = target.files?.[0];
            if (src) setSource({ src });
          }}
        />
      </form>
      <div className="flex flex-wrap items-center gap-6">
        {samples.map((name) => (
          <Button key={name} variant="outline" onClick={() => setAddress(sampleAddress(name))}>
            {name}
          </Button>
        ))}
        <Option label="Phone" value={isPhone} onChange={setPhone} />
        <Option label="Kernel alone" value={isBare} onChange={setBare} />
        <Option label="Native first" value={nativeFirst} onChange={setNativeFirst} />
        <Option label="Automatic quality" value={adaptive} onChange={setAdaptive} />
        <Option
          label="Decode on the page's thread"
          value={mainThreadDecoding}
          onChange={setMainThreadDecoding}
        />
        <Option
          label="Draw on the page's thread"
          value={mainThreadRendering}
          onChange={setMainThreadRendering}
        />
        <Option label="2D canvas" value={is2d} onChange={setIs2d} />
      </div>
      {isBare ? (
        <Player key={JSON.stringify(options)} source={source} options={options} />
      ) : (
        <ViewSection src={source?.src} config={config} disableAdaptive={!adaptive} />
      )}
    </main>
  );
}

interface PlayerProps {
  source: Source | undefined;
  /** Other ones need another player. */
  options: KernelOptions;
}

function Player({ source, options }: PlayerProps) {
  const video = useRef<HTMLVideoElement>(null);
  const screen = useRef<HTMLDivElement>(null);
  const [firstOptions] = useState(options);
  const [kernel, setKernel] = useState<VeskPlayerKernel>();
  const [tracks, setTracks] = useState(noTracks);
  const [lines, setLines] = useState<string[]>([]);
  const [heartbeat, setHeartbeat] = useState<unknown>();

  useEffect(() => {
    if (!video.current) return;
    const started = new VeskPlayerKernel(video.current, firstOptions);
    for (const event of Object.values(Events)) {
      if (event === Events.REPORT) continue;
      started.on(event, (payload) =>
        setLines((old) => [`${event} ${JSON.stringify(payload) ?? ""}`, ...old].slice(0, 30)),
      );
    }
    started.on(Events.REPORT, ({ type, value }) => {
      if (type === "heartbeat") setHeartbeat(value);
      else setLines((old) => [`report ${type}`, ...old].slice(0, 30));
    });
    started.on(Events.MANIFEST_PARSED, ({ levels, audioTracks = [], subtitleTracks = [] }) =>
      setTracks({
        levels: levels.map(
          ({ qualityType, height, bitrate }, index) =>
            [qualityType, height && `${height}p`, bitrate && `${Math.round(bitrate)} kbit/s`]
              .filter(Boolean)
              .join(" ") || `${index}`,
        ),
        audio: audioTracks.map(({ lang }, index) => lang || `${index}`),
        subtitles: subtitleTracks.map(({ name, lang }, index) => name || lang || `${index}`),
      }),
    );
    started.on(Events.VIDEO_RENDERER_CHANGE, (change) => {
      change?.canvas?.classList.add("size-full");
      screen.current?.replaceChildren(...(change?.canvas ? [change.canvas] : []));
    });
    setKernel(started);
    return () => started.destroy();
  }, [firstOptions]);

  useEffect(() => {
    if (source) kernel?.load(source.src);
  }, [kernel, source]);

  return (
    <>
      <div className="flex gap-4">
        {/* biome-ignore lint/a11y/useMediaCaption: the source brings its subtitles */}
        <video ref={video} controls crossOrigin="anonymous" className="h-96 bg-black" />
        {/* The picture of a film that the element can't decode. */}
        <div ref={screen} className="aspect-video h-96 bg-black empty:hidden" />
      </div>
      {kernel && heartbeat !== undefined && <DecoderInUse kernel={kernel} />}
      {kernel && (
        <>
          <Choice
            label="Quality"
            names={tracks.levels.length > 1 ? ["automatic", ...tracks.levels] : []}
            onChange={(index) => {
              kernel.nextLevel = index - 1;
            }}
          />
          <Choice
            label="Sound"
            names={tracks.audio}
            onChange={(index) => {
              kernel.audioTrack = index;
            }}
          />
          <Choice
            label="Subtitles"
            names={tracks.subtitles.length > 0 ? ["none", ...tracks.subtitles] : []}
            onChange={(index) => {
              kernel.subtitleTrack = index - 1;
            }}
          />
        </>
      )}
      <div className="flex gap-12 text-foreground-tertiary">
        <pre>{JSON.stringify(heartbeat, undefined, 1)}</pre>
        <pre className="max-w-4xl whitespace-pre-wrap break-all">{lines.join("\n")}</pre>
      </div>
    </>
  );
}

/** Drawn anew with every heartbeat, which tells how many pictures it has decoded and dropped. */
function DecoderInUse({ kernel }: { kernel: VeskPlayerKernel }) {
  const { decoderType, decSimd, decThreads } = kernel.monitorData ?? {};
  const build = `${decoderType}${decSimd ? ", SIMD" : ""}, ${decThreads} threads`;
  return <p>Decoder: {decoderType ? build : "the browser's"}</p>;
}

interface ChoiceProps {
  label: string;
  names: string[];
  onChange(index: number): void;
}

/** Nothing to choose among fewer than two. */
function Choice({ label, names, onChange }: ChoiceProps) {
  if (names.length < 2) return null;
  return (
    <div className="flex items-center gap-4">
      {label}
      <ToggleGroup type="single" onValueChange={(index) => index && onChange(Number(index))}>
        {names.map((name, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: names may repeat, and their order is fixed
          <ToggleGroupItem key={index} value={`${index}`}>
            {name}
          </ToggleGroupItem>
        ))}
      </ToggleGroup>
    </div>
  );
}
