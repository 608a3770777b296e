import { useState } from "react";
import { WebPlayer, WebPlayerView, type WebPlayerViewProps } from "#player/view";
import {
  AlphaVideoPlugin,
  CONTROLS_LANG_DICT,
  ControlsPlugin,
  HotkeyPlugin,
  I18nPlugin,
  LoggerPlugin,
  MultiLinePlugin,
  PlayInfoPlugin,
  PrefetchPlugin,
  PreviewPlugin,
  RotatePlugin,
  WatermarkPlugin,
} from "#player/view/plugins";
import { ToggleGroup, ToggleGroupItem } from "#ui";
import { Option } from "./option.tsx";
import { pluginTexts } from "./plugin-texts.ts";
import { sampleAddress } from "./samples.ts";

const sourceLines = ["film.mp4", "film.ts", "film.flv"].map((name) => ({
  label: name,
  src: sampleAddress(name),
}));

/** With the options that show the most of them. */
const plugins = [
  { plugin: ControlsPlugin, options: { showProgressTime: true } },
  { plugin: HotkeyPlugin, options: {} },
  { plugin: PreviewPlugin, options: {} },
  { plugin: RotatePlugin, options: { showInPlayBar: "always" } },
  { plugin: AlphaVideoPlugin, options: {} },
  { plugin: PlayInfoPlugin, options: { showInPlayBar: true } },
  { plugin: WatermarkPlugin, options: { fit: "video" } },
  { plugin: MultiLinePlugin, options: { list: sourceLines } },
  { plugin: PrefetchPlugin, options: {} },
  // Posts to the page's own server, which doesn't know what to do with it.
  { plugin: LoggerPlugin, options: { env: "development" } },
];
const offAtFirst = [WatermarkPlugin, MultiLinePlugin, PrefetchPlugin, LoggerPlugin];
for (const { plugin } of plugins) WebPlayer.register(plugin);
WebPlayer.register(I18nPlugin);

const languages = ["en", "es", "zh"];
const langDict = [...CONTROLS_LANG_DICT, ...pluginTexts];
const widths = ["1300", "640", "480", "320", "200"];
const track = thumbnailTrack();

interface ViewSectionProps extends Pick<WebPlayerViewProps, "config" | "disableAdaptive"> {
  src: string | File | undefined;
}

/** The player as pages have it, with each plugin on or off. */
export function ViewSection({ src, config, disableAdaptive }: ViewSectionProps) {
  const [off, setOff] = useState<string[]>(offAtFirst.map(({ label }) => label));
  const [lang, setLang] = useState("en");
  const [width, setWidth] = useState("1300");
  const [lines, setLines] = useState<string[]>([]);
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
          key={`${off} ${lang} ${JSON.stringify(config)} ${disableAdaptive}`}
          style={{ width: `${width}px`, height: `${(Number(width) * 9) / 16}px` }}
          plugins={{ ...settings, [I18nPlugin.label]: { lang, langDict } }}
          preload="auto"
          {...{ src, config, disableAdaptive, previewUrl }}
          onError={tell("error")}
          onManifestParsed={tell("manifestparsed")}
          onLevelSwitched={tell("levelswitched")}
          onFullscreenChange={tell("fullscreenchange")}
          onInteraction={tell("interaction")}
        >
          <span {...{ "vesk-player-watermark": "" }} className="p-4 text-white">
            {!off.includes(WatermarkPlugin.label) && "Lumora"}
          </span>
        </WebPlayerView>
      </div>
      <pre className="max-w-4xl whitespace-pre-wrap break-all text-foreground-tertiary">
        {lines.join("\n")}
      </pre>
    </>
  );
}

/** Parts of a sheet with one picture for each of ten seconds. */
function thumbnailTrack(): string {
  const sheet = sampleAddress("thumbnails.jpg");
  const time = (second: number) => `00:${`${second}`.padStart(2, "0")}`;
  const cues = Array.from(
    { length: 10 },
    (_, second) =>
      `${time(second)}.000 --> ${time(second)}.999\n${sheet}#xywh=${second * 160},0,160,90`,
  );
  return `data:text/vtt,${encodeURIComponent(["WEBVTT", ...cues].join("\n\n"))}`;
}
