/*
 * Draws the info panel from two sources: the watch supplies the playback values, and the context
 * supplies the player and the switch for the local log. Rows go through one component that leaves
 * out empty values, so the panel shows only what is known so far. Series get a sparkline next to
 * their newest sample. The buttons at the end download or switch the log and copy a full record,
 * with a short tip that tells whether copying worked.
 */
import { type ReactNode, useContext, useEffect, useRef, useState } from "react";
import { getPlayerDeviceId } from "../../base/identity.ts";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { findText } from "../../plugin/find-text.ts";
import { PluginLabel } from "../../plugin/known-plugins.ts";
import type { WebPlayer } from "../../web-player.ts";
import { describePlayback } from "./copy-record.ts";
import { formatSize, formatSpeed, formatTime } from "./formats.ts";
import { PlayInfoContext } from "./play-info-context.tsx";
import type { Samples } from "./playback-info.ts";
import type { PlaybackWatch } from "./playback-watch.ts";
import { Sparkline } from "./sparkline.tsx";

const TIP_MS = 1000;

/** What the player knows about the film that it plays. */
export function PlayInfoPanel({ watch, onClose }: { watch: PlaybackWatch; onClose: () => void }) {
  const context = useContext(PlayInfoContext);
  const info = useStore(watch);
  // The page may have named it while the player was made.
  const [deviceId] = useState(getPlayerDeviceId);
  // Outside a PlayInfoProvider nothing is drawn. The hooks stand above this return because React
  // needs the same hooks in each render.
  if (!context) return null;
  const { player, localLogSwitch, localLogEnabled } = context;
  return (
    <div className={`vesk-play-info ${IS_MOBILE ? "vesk-play-info-h5" : ""}`}>
      <button type="button" className="vesk-play-info-close" onClick={onClose}>
        [X]
      </button>
      <InfoItem name="DeviceId" value={deviceId} />
      <InfoItem name="PlayerVersion" value={context.playerVersion} />
      <InfoItem name="kernel" value={info.kernel} />
      <InfoItem name="SessionId" value={info.sessionId} />
      <InfoItem name="StreamHost" value={info.streamHost} />
      <InfoItem name="Res" value={info.resolution} />
      <InfoItem name="Color" value={info.colorSpace} />
      <InfoItem name="Codec" value={info.codecs} />
      <InfoItem name="Frames" value={info.frames} />
      <SparklineItem name="Buffered" samples={info.buffered} format={formatTime} />
      <SparklineItem name="VideoBuffered" samples={info.videoBuffered} format={formatTime} />
      <SparklineItem name="AudioBuffered" samples={info.audioBuffered} format={formatTime} />
      <SparklineItem name="Speed" samples={info.speed} format={formatSpeed} />
      <InfoItem
        name="TotalReceive"
        value={info.totalReceive > 0 && formatSize(info.totalReceive)}
      />
      <InfoItem name="GPU" value={info.gpu} />
      <InfoItem name="Date" value={info.date} />
      <div className="vesk-play-info-actions">
        {localLogSwitch && (
          <button type="button" onClick={context.downloadLocalLog}>
            [Download Log]
          </button>
        )}
        {localLogEnabled && (
          <button type="button" onClick={context.toggleLocalLog}>
            [Log {localLogSwitch ? "on" : "off"}]
          </button>
        )}
        <CopyButton
          player={player}
          getText={() => {
            player.logger.i("info-panel", "click copy");
            // Runs at the click, so the record holds the info of the latest render.
            return describePlayback(info, player, deviceId);
          }}
        />
      </div>
    </div>
  );
}

/**
 * Any falsy value hides the row: undefined, "", 0, or the false that TotalReceive passes while
 * nothing has been received.
 */
function InfoItem({ name, value }: { name: string; value: ReactNode }) {
  if (!value) return null;
  return (
    <div className="vesk-play-info-item">
      <span className="vesk-play-info-name">{name}:</span>
      <span className="vesk-play-info-value">{value}</span>
    </div>
  );
}

interface SparklineItemProps {
  name: string;
  samples: Samples;
  format: (sample: number) => string;
}

/**
 * Only an empty series hides the row. A newest sample of 0 still shows, since InfoItem gets an
 * element and not the number: formatTime makes it "0 ms".
 */
function SparklineItem({ name, samples, format }: SparklineItemProps) {
  const newest = samples.at(-1);
  if (newest === undefined) return null;
  return (
    <InfoItem
      name={name}
      value={
        <>
          <Sparkline samples={samples} />
          <span>{format(newest)}</span>
        </>
      }
    />
  );
}

/**
 * Shows the result of the last copy for TIP_MS above its label. The tip is part of the button, so
 * it also changes the button's text content.
 */
function CopyButton({ player, getText }: { player: WebPlayer; getText: () => string }) {
  const [tip, setTip] = useState("");
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A button that is gone must not have its tip reset later.
  useEffect(() => () => clearTimeout(timer.current), []);

  const copy = async () => {
    // The text is made and the write begun before the first wait, still within the click, because
    // browsers may refuse clipboard access without a user's action.
    const isCopied = await writeClipboard(getText());
    const text = (key: string) => findText(player, PluginLabel.PLAY_INFO, key);
    // The fallback also steps in when the text that was found is empty.
    if (isCopied) setTip(text("copied") || "已复制");
    else setTip(text("copyFailed") || "复制失败");
    // Without this the timer of an earlier click would cut the new tip short: after clicks at 0
    // and 800 ms, the second tip would vanish at 1000 ms, having shown for only 200.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setTip(""), TIP_MS);
  };
  return (
    <button type="button" className="vesk-play-info-copy" onClick={copy}>
      {tip && <span className="vesk-play-info-tip">{tip}</span>}
      [Copy]
    </button>
  );
}

/**
 * Turns each failure into false, be it a denied permission or a page where navigator.clipboard
 * doesn't exist, since the access itself lies within the try.
 */
async function writeClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}
