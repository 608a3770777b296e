import { atom, useAtomValue, useStore } from "jotai";
import { useMemo } from "react";

export interface AudioPreview {
  /** Address of the sound; empty when there is none. */
  src: string;
  /** In seconds. */
  currentTime: number;
  /** Whether it should play. */
  isPlaying: boolean;
  /** In seconds; 0 until the sound has told it. */
  duration: number;
}

export const silence: AudioPreview = { src: "", currentTime: 0, isPlaying: false, duration: 0 };

/** The one sound that the signed-in pages let the user try out. */
export const globalAudioAtom = atom(silence);

/** The element that plays it. */
export const globalAudioDomAtom = atom<HTMLAudioElement | null>(null);

/** Starts, moves and stops the page's one audio preview. */
export function useAudioControls() {
  const store = useStore();
  return useMemo(() => {
    const change = (fields: Partial<AudioPreview>) =>
      store.set(globalAudioAtom, (last) => ({ ...last, ...fields }));
    return {
      setSource: (src: string) => change({ src }),
      setCurrentTime: (currentTime: number) => change({ currentTime }),
      setPlaying: (isPlaying: boolean) => change({ isPlaying }),
      setDuration: (duration: number) => change({ duration }),
      seek(currentTime: number) {
        const element = store.get(globalAudioDomAtom);
        if (element) element.currentTime = currentTime;
        change({ currentTime });
      },
      togglePlay: () => change({ isPlaying: !store.get(globalAudioAtom).isPlaying }),
      clear: () => change(silence),
    };
  }, [store]);
}

/** One field of the preview; a change of the others doesn't draw the component again. */
export function useAudioProperty<Name extends keyof AudioPreview>(name: Name): AudioPreview[Name] {
  return useAtomValue(useMemo(() => atom((get) => get(globalAudioAtom)[name]), [name]));
}
