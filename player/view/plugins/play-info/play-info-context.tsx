import { createContext, type ReactNode, useEffect, useRef, useState } from "react";
import {
  Logger,
  LogLevel,
  type LogSink,
  textOf,
  VeskLocalStorage,
  VeskVideoLocalLog,
} from "#logging";
import { maskAddresses } from "#telemetry";
import { IS_MOBILE } from "../../base/platform.ts";
import type { WebPlayer } from "../../web-player.ts";

const SWITCH_KEY = "vesk_player_ll_enabled";
/** Of the engine and of the player; they hold from the next start on. */
const levelKeys = ["vesk-kernel-log", "vesk-player-log"];

interface PlayInfo {
  player: WebPlayer;
  playerVersion: string;
  localLogSwitch: boolean;
  /** A log can be kept on this device. */
  localLogEnabled: boolean;
  toggleLocalLog(): void;
  downloadLocalLog(): void;
}

export const PlayInfoContext = createContext<PlayInfo | undefined>(undefined);

/** Keeps the player's log on this device while the user wants it, also in later pages. */
export function PlayInfoProvider({ player, children }: { player: WebPlayer; children: ReactNode }) {
  const [isOn, setIsOn] = useState(false);
  const localLog = useRef<VeskVideoLocalLog>(undefined);
  /** Where the player's lines went before. */
  const formerSink = useRef<LogSink>(undefined);
  const localLogEnabled = VeskVideoLocalLog.isSupported && !IS_MOBILE;

  useEffect(() => {
    const log = new VeskVideoLocalLog();
    localLog.current = log;
    formerSink.current = player.logger.getOutput();
    if (localLogEnabled && new VeskLocalStorage().read(SWITCH_KEY) === "1") {
      startLogging(player, log);
      setIsOn(true);
    }
    return () => {
      player.logger.i("play-info-context", "destroy");
      log.destroy();
    };
  }, [player, localLogEnabled]);

  const toggleLocalLog = () => {
    const wanted = !isOn && localLogEnabled;
    if (wanted && localLog.current) startLogging(player, localLog.current);
    else player.outputLogger = formerSink.current;
    new VeskLocalStorage().write(SWITCH_KEY, wanted ? "1" : "0");
    setIsOn(wanted);
  };

  return (
    <PlayInfoContext
      value={{
        player,
        playerVersion: player.packVersion,
        localLogEnabled,
        toggleLocalLog,
        localLogSwitch: isOn,
        downloadLocalLog: () => localLog.current?.downloadLog(),
      }}
    >
      {children}
    </PlayInfoContext>
  );
}

function startLogging(player: WebPlayer, log: VeskVideoLocalLog): void {
  for (const key of levelKeys) Logger.saveLogLevel(key, LogLevel.INFO);
  // Users hand the log on: addresses in it open no file.
  const add = (tag: unknown, ...values: unknown[]) =>
    log.addLog(tag, ...values.map((value) => maskAddresses(textOf(value))));
  player.outputLogger = { e: add, w: add, i: add, d: add, v: add };
}
