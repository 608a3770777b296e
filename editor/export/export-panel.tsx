import { useAtomValue } from "jotai";
import { type ReactNode, useId, useState } from "react";
import { PROJECT_NAME_MAX_LEN } from "#app";
import type { ExportParameters } from "#app/contract";
import { useTranslation } from "#i18n";
import {
  Button,
  Input,
  Select,
  SelectContent,
  SelectItemIconRight,
  SelectTrigger,
  SelectValue,
} from "#ui";
import { projectInfoAtom } from "../state/project.ts";
import {
  frameRates,
  type Option,
  resolutions,
  subtitleFormats,
  videoCodecs,
  videoFormats,
} from "./options.ts";

interface ExportPanelProps {
  /** Resolves when the export is under way, or has failed to start. */
  onExport: (parameters: ExportParameters) => Promise<void>;
}

/** The form of an export. */
export function ExportPanel({ onExport }: ExportPanelProps) {
  const { t } = useTranslation();
  const { name, mediaInfo } = useAtomValue(projectInfoAtom);
  const [exportName, setExportName] = useState(name);
  const [subtitleFormat, setSubtitleFormat] = useState(subtitleFormats[0].value);
  const [resolution, setResolution] = useState<ExportParameters["resolution"]>("1080P");
  const [format, setFormat] = useState<ExportParameters["format"]>("mp4");
  const [codec, setCodec] = useState<ExportParameters["vcodec"]>("h264");
  const [frameRate, setFrameRate] = useState(frameRates[0].value);
  const [hasMore, setHasMore] = useState(false);
  const [isStarting, setStarting] = useState(false);

  const start = async () => {
    setStarting(true);
    await onExport({
      export_name: exportName,
      subtitle_format: subtitleFormat === " " ? "" : subtitleFormat,
      resolution,
      quality: "standard",
      format,
      vcodec: codec,
      frame_rate: frameRate === "Original" ? String(mediaInfo?.frame_rate ?? "") : frameRate,
    });
    setStarting(false);
  };

  return (
    <form
      className="flex flex-col gap-4"
      onSubmit={(submit) => {
        submit.preventDefault();
        if (exportName.trim() && !isStarting) void start();
      }}
    >
      <Row label={t("File Name")}>
        {(id) => (
          <Input
            id={id}
            value={exportName}
            maxLength={PROJECT_NAME_MAX_LEN}
            placeholder={t("File Name")}
            onChange={({ target }) => setExportName(target.value)}
          />
        )}
      </Row>
      <OptionRow
        label={t("Subtitle Export")}
        placeholder={t("Select subtile format")}
        options={subtitleFormats}
        value={subtitleFormat}
        onChange={setSubtitleFormat}
      />
      <OptionRow
        label={t("Video Resolution")}
        placeholder={t("Select resolution")}
        options={resolutions}
        value={resolution}
        onChange={setResolution}
      />
      <OptionRow
        label={t("Video Format")}
        placeholder={t("Select format")}
        options={videoFormats}
        value={format}
        onChange={setFormat}
      />
      {hasMore && (
        <>
          <OptionRow
            label={t("Video Codec")}
            placeholder={t("Select video codec")}
            options={videoCodecs}
            value={codec}
            onChange={setCodec}
          />
          <OptionRow
            label={t("Frame Rate")}
            placeholder={t("Select frame rate")}
            options={frameRates}
            value={frameRate}
            onChange={setFrameRate}
          />
        </>
      )}
      <div className="flex items-center justify-between">
        <Button type="button" variant="ghost" size="text" onClick={() => setHasMore(!hasMore)}>
          {hasMore ? t("Basic options") : t("More options")}
        </Button>
        <Button variant="primary" disabled={!exportName.trim()} loading={isStarting}>
          {t("Export")}
        </Button>
      </div>
    </form>
  );
}

/** The field gets the id by which its label names it. */
function Row({ label, children }: { label: string; children: (id: string) => ReactNode }) {
  const id = useId();
  return (
    <div className="grid grid-cols-[9rem_1fr] items-center gap-3">
      <label htmlFor={id} className="text-foreground-secondary text-sm">
        {label}
      </label>
      {children(id)}
    </div>
  );
}

interface OptionRowProps<Value extends string> {
  label: string;
  placeholder: string;
  options: Option<Value>[];
  value: Value;
  onChange: (value: Value) => void;
}

function OptionRow<Value extends string>({
  label,
  placeholder,
  options,
  value,
  onChange,
}: OptionRowProps<Value>) {
  const { t } = useTranslation();
  const choose = (text: string) => {
    const option = options.find((each) => each.value === text);
    if (option) onChange(option.value);
  };
  return (
    <Row label={label}>
      {(id) => (
        <Select value={value} onValueChange={choose}>
          <SelectTrigger id={id} className="h-9">
            <SelectValue placeholder={placeholder} />
          </SelectTrigger>
          <SelectContent>
            {options.map((option) => (
              <SelectItemIconRight
                key={option.value}
                value={option.value}
                desc={option.note && t(option.note)}
              >
                {option.label ? t(option.label) : option.name}
              </SelectItemIconRight>
            ))}
          </SelectContent>
        </Select>
      )}
    </Row>
  );
}
