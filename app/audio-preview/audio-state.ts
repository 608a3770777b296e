import { atom, useAtomValue, useStore } from "jotai";
import { useMemo } from "react";

interface AudioPreview {
  /** Address of the sound; empty when there is none. */
  src: string;
  /** In seconds. */
  currentTime: number;
  /** What the pages wish; the element follows. */
  isPlaying: boolean;
  /** In seconds; 0 until the sound is known. */
  duration: number;
}

const silence: AudioPreview = { src: "", currentTime: 0, isPlaying: false, duration: 0 };

/** The one sound that the user tries out, on whichever page. */
export const globalAudioAtom = atom(silence);

/** The element that plays it. */
export const globalAudioDomAtom = atom<HTMLAudioElement | null>(null);

/** Starts, moves and stops the audio preview. */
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

/** One field of the preview. Changes of the others, such as each step of its time, go unnoticed. */
export function useAudioProperty<Name extends keyof AudioPreview>(name: Name): AudioPreview[Name] {
  return useAtomValue(useMemo(() => atom((get) => get(globalAudioAtom)[name]), [name]));
}
