/*
 * Lets the players under one provider stop each other. The provider holds a registry for as long
 * as it is mounted; each player enters itself on mount and leaves on unmount. Before a player
 * starts, it calls the function it got from the hook, which pauses the others that are playing.
 * Nothing enforces this order: a player that starts without the call leaves the rest running.
 */
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useId,
  useState,
} from "react";
import type { PlayStatus } from "#app";

interface ManagedPlayer {
  play: () => void;
  pause: () => void;
  /**
   * A function, so that the status is read when somebody asks and not when the player was
   * registered.
   */
  isPlaying: () => boolean;
}

interface PlayerManager {
  registerPlayer: (
    id: string,
    play: ManagedPlayer["play"],
    pause: ManagedPlayer["pause"],
    isPlaying: ManagedPlayer["isPlaying"],
  ) => void;
  unregisterPlayer: (id: string) => void;
  pauseAllOthers: (id: string) => void;
}

const PlayerManagerContext = createContext<PlayerManager | undefined>(undefined);

function newPlayerManager(): PlayerManager {
  const players = new Map<string, ManagedPlayer>();
  return {
    registerPlayer: (id, play, pause, isPlaying) =>
      void players.set(id, { play, pause, isPlaying }),
    unregisterPlayer: (id) => void players.delete(id),
    pauseAllOthers(id) {
      for (const [other, player] of players) {
        if (other !== id && player.isPlaying()) player.pause();
      }
    },
  };
}

/** Of the inline previews within it, one plays at a time. */
export function PlayerManagerProvider({ children }: { children: ReactNode }) {
  // The initializer runs for the first render only, so the context value stays the same and
  // registering a player renders nothing again.
  const [manager] = useState(newPlayerManager);
  return <PlayerManagerContext value={manager}>{children}</PlayerManagerContext>;
}

export function usePlayerManager(): PlayerManager {
  const manager = useContext(PlayerManagerContext);
  if (!manager) throw new Error("usePlayerManager must be used within PlayerManagerProvider");
  return manager;
}

/** Takes part in the rule that one film plays at a time; answers what stops the others. */
export function useManagedPlayer(player: {
  status: PlayStatus;
  play: () => void;
  pause: () => void;
}) {
  const id = useId();
  const { registerPlayer, unregisterPlayer, pauseAllOthers } = usePlayerManager();
  // Effect events see the props of the latest render. The effect can therefore register once per
  // id and still reach the current callbacks and status.
  const play = useEffectEvent(player.play);
  const pause = useEffectEvent(player.pause);
  const isPlaying = useEffectEvent(() => player.status === "playing");
  useEffect(() => {
    registerPlayer(
      id,
      () => play(),
      () => pause(),
      () => isPlaying(),
    );
    return () => unregisterPlayer(id);
  }, [id, registerPlayer, unregisterPlayer]);
  return () => pauseAllOthers(id);
}
