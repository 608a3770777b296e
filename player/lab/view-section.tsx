import { useMemo, useState } from "react";
import { WebPlayer, WebPlayerView, type WebPlayerViewProps } from "#player/view";
import {
  AlphaVideoPlugin,
  CONTROLS_LANG_DICT,
  ControlsPlugin,
  HotkeyPlugin,
  I18nPlugin,
  PlayInfoPlugin,
  PreviewPlugin,
  RotatePlugin,
  WatermarkPlugin,
} from "#player/view/plugins";
import { ToggleGroup, ToggleGroupItem } from "#ui";
import { Option } from "./option.tsx";

/** Those that can be seen, with the options that show the most of them. */
const plugins = [
  { plugin: ControlsPlugin, options: { showProgressTime: true } },
  { plugin: HotkeyPlugin, options: {} },
  { plugin: PreviewPlugin, options: {} },
  { plugin: RotatePlugin, options: { showInPlayBar: "always" } },
  { plugin: AlphaVideoPlugin, options: {} },
  { plugin: PlayInfoPlugin, options: { showInPlayBar: true } },
  { plugin: WatermarkPlugin, options: { fit: "video" } },
];
for (const { plugin } of plugins) WebPlayer.register(plugin);
WebPlayer.register(I18nPlugin);

const languages = ["en", "es", "zh"];
const widths = ["1300", "640", "300"];

interface ViewSectionProps extends Pick<WebPlayerViewProps, "config" | "disableAdaptive"> {
  src: string | File | undefined;
  /** A sheet with one picture for each of ten seconds. */
  thumbnails: string;
}

/** The player as pages have it, with each plugin on or off. A phone's user agent shows its other side. */
export function ViewSection({ src, config, disableAdaptive, thumbnails }: ViewSectionProps) {
  const [off, setOff] = useState<string[]>([WatermarkPlugin.label]);
  // A new object would start the film anew.
  const [firstConfig] = useState(config);
  const [lang, setLang] = useState("en");
  const [width, setWidth] = useState("1300");
  const [lines, setLines] = useState<string[]>([]);
  const track = useMemo(() => thumbnailTrack(thumbnails), [thumbnails]);
  // A track goes with its film: the next one needs an address of its own.
  const previewUrl = `${track}#${src}`;
  const settings = Object.fromEntries(
    plugins.map(({ plugin: { label }, options }) => [label, !off.includes(label) && options]),
  );
  const tell = (event: string) => (payload?: unknown) =>
    setLines((old) => [`${event} ${JSON.stringify(payload) ?? ""}`, ...old].slice(0, 30));

  return (
    <>
      <div className="flex flex-wrap items-center gap-6">
        {plugins.map(({ plugin: { label } }) => (
          <Option
            key={label}
            label={label}
            value={!off.includes(label)}
            onChange={(isOn) =>
              setOff(isOn ? off.filter((other) => other !== label) : [...off, label])
            }
          />
        ))}
        <ToggleGroup type="single" value={lang} onValueChange={(next) => next && setLang(next)}>
          {languages.map((name) => (
            <ToggleGroupItem key={name} value={name}>
              {name}
            </ToggleGroupItem>
          ))}
        </ToggleGroup>
        <ToggleGroup type="single" value={width} onValueChange={(next) => next && setWidth(next)}>
          {widths.map((name) => (
            <ToggleGroupItem key={name} value={name}>
              {name}
            </ToggleGroupItem>
          ))}
        </ToggleGroup>
      </div>
      <div className="bg-[repeating-linear-gradient(45deg,#888_0_12px,#bbb_12px_24px)]">
        <WebPlayerView
          // What a player is made with can't be changed afterwards.
          key={`${off} ${lang} ${config?.nativeFirst} ${disableAdaptive}`}
          style={{ width: `${width}px`, height: `${(Number(width) * 9) / 16}px` }}
          plugins={{ ...settings, [I18nPlugin.label]: { lang, langDict: CONTROLS_LANG_DICT } }}
          preload="auto"
          {...{ src, disableAdaptive, previewUrl }}
          config={firstConfig}
          onError={tell("error")}
          onManifestParsed={tell("manifestparsed")}
          onLevelSwitched={tell("levelswitched")}
          onFullscreenChange={tell("fullscreenchange")}
          onInteraction={tell("interaction")}
        />
        <span {...{ "vesk-player-watermark": "" }} className="p-4 text-white">
          Lumora
        </span>
      </div>
      <pre className="max-w-4xl whitespace-pre-wrap break-all text-foreground-tertiary">
        {lines.join("\n")}
      </pre>
    </>
  );
}

function thumbnailTrack(sheet: string): string {
  const time = (second: number) => `00:${`${second}`.padStart(2, "0")}`;
  const cues = Array.from(
    { length: 10 },
    (_, second) =>
      `${time(second)}.000 --> ${time(second)}.999\n${sheet}#xywh=${second * 160},0,160,90`,
  );
  return `data:text/vtt,${encodeURIComponent(["WEBVTT", ...cues].join("\n\n"))}`;
}
