import { useEffect, useRef, useState } from "react";
import { Button, Slider, Switch, ToggleGroup, ToggleGroupItem } from "#ui";
import type { PlaybackStats } from "../player/playback-stats.ts";
import type { PreviewPlayerImpl } from "../player/preview-player.ts";
import { KEvents } from "../vocabulary/events.ts";
import { samples } from "./samples.ts";
import { startPreview } from "./start-preview.ts";

const sizes = { "16:9": [640, 360], "9:16": [270, 480], "1:1": [400, 400], small: [240, 135] };
type SizeName = keyof typeof sizes;
const sizeNames: SizeName[] = ["16:9", "9:16", "1:1", "small"];

/** The development server makes and serves the test media; another server can be named in the address. */
function mediaAddress(name: string): string {
  const base = new URLSearchParams(location.search).get("media") ?? "/test-media/";
  return new URL(name, new URL(base, location.href)).href;
}

/** The preview of a sample draft, for whoever works on the kernel or the engine. */
export function PreviewLabPage() {
  const [draft, setDraft] = useState("everything");
  const [size, setSize] = useState<SizeName>("16:9");
  const [useWebWorker, setUseWebWorker] = useState(false);
  const [useNewMtvd2, setUseNewMtvd2] = useState(true);
  const [loop, setLoop] = useState(false);
  const mode = `${useWebWorker} ${useNewMtvd2}`;

  return (
    <main className="flex flex-col items-start gap-4 p-12 text-sm">
      <div className="flex flex-wrap items-center gap-6">
        <Choice names={Object.keys(samples)} value={draft} onChange={setDraft} />
        <Choice names={sizeNames} value={size} onChange={setSize} />
        <Option label="Engine worker" value={useWebWorker} onChange={setUseWebWorker} />
        <Option label="Second generation" value={useNewMtvd2} onChange={setUseNewMtvd2} />
        <Option label="Loop" value={loop} onChange={setLoop} />
      </div>
      {/* Every mode needs a player, and a canvas, of its own. */}
      <Preview
        key={mode}
        draft={draft}
        size={size}
        useWebWorker={useWebWorker}
        useNewMtvd2={useNewMtvd2}
        loop={loop}
      />
    </main>
  );
}

interface PreviewProps {
  draft: string;
  size: SizeName;
  useWebWorker: boolean;
  useNewMtvd2: boolean;
  loop: boolean;
}

function Preview({ draft, size, useWebWorker, useNewMtvd2, loop }: PreviewProps) {
  const stage = useRef<HTMLDivElement>(null);
  const [player, setPlayer] = useState<PreviewPlayerImpl>();
  const [time, setTime] = useState(0);
  const [stats, setStats] = useState<PlaybackStats>();
  const [lines, setLines] = useState<string[]>([]);
  const [width, height] = sizes[size];

  useEffect(() => {
    // A canvas goes to a worker only once, so each start makes its own.
    const canvas = document.createElement("canvas");
    // The engine draws the bottom row first.
    canvas.style.cssText = "width: 100%; height: 100%; transform: scaleY(-1)";
    stage.current?.append(canvas);
    const started = startPreview({ canvas, useWebWorker, useNewMtvd2 });
    let isWanted = true;
    started.then((newPlayer) => {
      if (!isWanted) return;
      for (const event of Object.values(KEvents)) {
        if (event === KEvents.PLAYBACK_TIME_UPDATE) continue;
        newPlayer.on(event, () => setLines((old) => [event, ...old].slice(0, 12)));
      }
      newPlayer.on(KEvents.PLAYBACK_TIME_UPDATE, (newTime) => {
        setTime(newTime);
        setStats(newPlayer.getStats());
      });
      setPlayer(newPlayer);
    });
    return () => {
      isWanted = false;
      canvas.remove();
      started.then((oldPlayer) => {
        oldPlayer.detachCanvas();
        oldPlayer.destroy();
      });
    };
  }, [useWebWorker, useNewMtvd2]);

  useEffect(() => {
    const sample = samples[draft];
    if (sample) player?.setEditorDraft(sample(mediaAddress), true);
  }, [player, draft]);
  useEffect(() => player?.updateConfig({ loop }), [player, loop]);

  const play = async () => {
    if (!player) return;
    if (player.duration - time < 0.04) player.seek(0);
    await player.play();
    player.updateConfig({ autoPlay: true });
  };
  const pause = () => {
    player?.pause();
    player?.updateConfig({ autoPlay: false });
  };
  return (
    <>
      <div ref={stage} style={{ width, height }} />
      <div className="flex items-center gap-2">
        <Button onClick={play}>Play</Button>
        <Button onClick={pause}>Pause</Button>
        <div className="mx-4 w-96">
          <Slider
            aria-label="Time"
            max={player?.duration ?? 0}
            step={0.04}
            value={[time]}
            onValueChange={([newTime = 0]) => {
              // At once, else the slider returns to its old place until the frame is drawn.
              setTime(newTime);
              player?.seek(newTime);
            }}
          />
        </div>
        <output className="tabular-nums">{time.toFixed(2)} s</output>
      </div>
      <div className="flex gap-12 text-foreground-tertiary">
        <pre>{JSON.stringify(stats, undefined, 1)}</pre>
        <pre>{lines.join("\n")}</pre>
      </div>
    </>
  );
}

interface ChoiceProps<Name extends string> {
  names: readonly Name[];
  value: Name;
  onChange(name: NoInfer<Name>): void;
}

function Choice<Name extends string>({ names, value, onChange }: ChoiceProps<Name>) {
  return (
    <ToggleGroup
      type="single"
      value={value}
      onValueChange={(chosen) => {
        const name = names.find((other) => other === chosen);
        if (name) onChange(name);
      }}
    >
      {names.map((name) => (
        <ToggleGroupItem key={name} value={name}>
          {name}
        </ToggleGroupItem>
      ))}
    </ToggleGroup>
  );
}

interface OptionProps {
  label: string;
  value: boolean;
  onChange(value: boolean): void;
}

function Option({ label, value, onChange }: OptionProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control.
    <label className="flex cursor-pointer items-center gap-2">
      <Switch checked={value} onCheckedChange={onChange} />
      {label}
    </label>
  );
}
