/**
 * What is said in "spoken.mp4", in milliseconds. Each word is spoken by itself and put at its place,
 * so these times are exact. Between the sentences lies a silence of 0.77 s.
 */
export const SPOKEN_WORDS = [
  { text: "We", begin_time: 500, end_time: 730 },
  { text: "have", begin_time: 800, end_time: 960 },
  { text: "made", begin_time: 1030, end_time: 1440 },
  { text: "a", begin_time: 1510, end_time: 1710 },
  { text: "short", begin_time: 1780, end_time: 2080 },
  { text: "film", punctuation: ".", begin_time: 2150, end_time: 2490 },
  { text: "Delete", begin_time: 3260, end_time: 3690 },
  { text: "one", begin_time: 3760, end_time: 4100 },
  { text: "word", punctuation: ",", begin_time: 4170, end_time: 4540 },
  { text: "and", begin_time: 4610, end_time: 4920 },
  { text: "its", begin_time: 4990, end_time: 5300 },
  { text: "picture", begin_time: 5370, end_time: 5820 },
  { text: "is", begin_time: 5890, end_time: 6130 },
  { text: "gone", punctuation: ".", begin_time: 6200, end_time: 6570 },
  { text: "Now", begin_time: 7340, end_time: 7750 },
  { text: "watch", begin_time: 7820, end_time: 8260 },
  { text: "it", begin_time: 8330, end_time: 8470 },
  { text: "again", punctuation: ".", begin_time: 8540, end_time: 8990 },
];

/** ffmpeg's filters for the words in a sound of that many seconds. They end in "[a]". */
export function speakWords(duration: number): string {
  const words = SPOKEN_WORDS.map(({ text, begin_time, end_time }, index) => {
    const length = (end_time - begin_time) / 1000;
    return [
      `flite=text=${text}:voice=rms`,
      "silenceremove=start_periods=1:start_threshold=-40dB",
      `atrim=end=${length}`,
      `afade=out:st=${(length - 0.02).toFixed(2)}:d=0.02`,
      `adelay=${begin_time}:all=1[w${index}]`,
    ].join();
  });
  const labels = SPOKEN_WORDS.map((_, index) => `[w${index}]`).join("");
  const mix = `amix=inputs=${SPOKEN_WORDS.length}:normalize=0,aresample=48000`;
  return `${words.join(";")};${labels}${mix},apad,atrim=end=${duration},asetnsamples=1024[a]`;
}
