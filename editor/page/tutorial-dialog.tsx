import { useAtom, useSetAtom } from "jotai";
import { useEffect, useRef, useState } from "react";
import { CONTENT_URL, reporter, WordmarkLogo, whenFree } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import {
  Carousel,
  type CarouselApi,
  CarouselContent,
  CarouselItem,
  CarouselNext,
  CarouselPrevious,
  cn,
  Dialog,
  DialogContent,
  DialogTitle,
  type IconName,
  QIconComponent,
  userGuideManager,
} from "#ui";

const { dialogGuideOpen, dialogGuideButtonActive } = userGuideManager;
const GUIDE = "editor";
/** Milliseconds from the first visit's start to the tutorial. */
const FIRST_VISIT_PAUSE = 800;

const questions: { text: SourceText; icon: IconName }[] = [
  { text: "Want to delete unwanted video clips?", icon: "lumora_common_system_delete1" },
  { text: "Subtitles to be more eye-catching?", icon: "lumora_common_system_attractive" },
  {
    text: "Want to add attractive creative elements to your video?",
    icon: "lumora_common_system_eyecatching",
  },
  {
    text: "If you want to set the background music for the video.......",
    icon: "lumora_common_system_music02",
  },
];

interface Clip {
  text: SourceText;
  /** In the folder of user guides. */
  file: string;
  /** Index of the question that it answers. */
  question: number;
}

const clips: Clip[] = [
  {
    text: "Click here to switch modes. In Clip mode, you can trim the video. In Subtitle mode, you can achieve more precise editing.",
    file: "help_model_change.mp4",
    question: 0,
  },
  {
    text: "Select and delete the text paragraph, then the corresponding video clip will be removed automatically and immediately.",
    file: "help_model_delete.mp4",
    question: 0,
  },
  {
    text: "To make your videos more concise, you can configure and intelligently remove silences and filler words.",
    file: "help_model_smarttrim.mp4",
    question: 0,
  },
  {
    text: 'To modify subtitles: select the text, click "Correct," and enter the right word. Or double-click the word to edit directly.',
    file: "help_model_correct.mp4",
    question: 1,
  },
  {
    text: "Custom subtitle style: Click here. Freely set the subtitle style, position, font size, color, highlight, etc.",
    file: "help_model_captionstyle.mp4",
    question: 1,
  },
  {
    text: 'Select the text and click "Add". Add creative elements such as Sound Effects, Images, B-rolls, etc. at appropriate positions.',
    file: "help_model_addbroll.mp4",
    question: 2,
  },
  {
    text: 'Combining video content and application scenarios, AI intelligently recommends BGM. Click the "+" to set it up with one click.',
    file: "help_model_music.mp4",
    question: 3,
  },
];

/** Shows a new user what the editor can do, and everybody who asks for help. */
export function TutorialDialog() {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useAtom(dialogGuideOpen);
  const setButtonActive = useSetAtom(dialogGuideButtonActive);

  useEffect(() => {
    const isSeen = () => userGuideManager.getGuideActivateStatus(GUIDE);
    if (isSeen()) return;
    return whenFree(FIRST_VISIT_PAUSE, () => {
      // It may have been opened by hand in the meantime.
      if (!isSeen()) setOpen(true);
    });
  }, [setOpen]);

  useEffect(() => {
    if (!isOpen) return;
    reporter.onAiCaptionTutorialShow();
    reporter.onAiCaptionTutorialStart();
    return () => reporter.onAiCaptionTutorialFinish();
  }, [isOpen]);

  const close = () => {
    if (!userGuideManager.getGuideActivateStatus(GUIDE)) setButtonActive(true);
    userGuideManager.recordActivatedGuide(GUIDE);
    setOpen(false);
  };

  return (
    <Dialog open={isOpen} onOpenChange={(wanted) => !wanted && close()}>
      <DialogContent
        aria-describedby={undefined}
        onInteractOutside={(press) => press.preventDefault()}
        className="dark aspect-5/3 w-[70vw] min-w-[min(62.5rem,100vw)] max-w-none border-white/10 bg-neutral-1 p-0 text-foreground blur-safe:bg-neutral-1/80 blur-safe:backdrop-blur-xl"
      >
        <DialogTitle className="sr-only">{t("Tutorial")}</DialogTitle>
        <Tutorial />
      </DialogContent>
    </Dialog>
  );
}

function Tutorial() {
  const { t } = useTranslation();
  const [carousel, setCarousel] = useState<CarouselApi>();
  const [shown, setShown] = useState(0);
  const { question } = clips[shown];

  useEffect(() => {
    if (!carousel) return;
    const show = () => setShown(carousel.selectedScrollSnap());
    carousel.on("select", show);
    return () => {
      carousel.off("select", show);
    };
  }, [carousel]);

  return (
    <div className="fade-in flex size-full min-w-0 animate-in fill-mode-both delay-300 duration-300">
      <div className="flex w-[34%] shrink-0 flex-col justify-center gap-8 py-10 pl-10">
        <p className="text-balance font-semibold text-2xl">
          {t("Let's take a look at more key functions of")}{" "}
          <WordmarkLogo title="Lumora" className="inline-block align-middle" />
        </p>
        <div className="flex flex-col gap-2">
          {questions.map(({ text, icon }, index) => (
            <button
              key={text}
              type="button"
              aria-pressed={index === question}
              onClick={() => carousel?.scrollTo(clips.findIndex((clip) => clip.question === index))}
              className={cn(
                "relative flex cursor-pointer items-center gap-3 rounded-l-lg p-4 text-left text-foreground-tertiary text-sm outline-none transition-colors hover:bg-hover hover:text-foreground focus-visible:ring-1 focus-visible:ring-ring aria-pressed:bg-active aria-pressed:text-foreground",
                "after:absolute after:top-1/2 after:-right-2 after:hidden after:-translate-y-1/2 after:border-y-8 after:border-y-transparent after:border-l-8 after:border-l-active aria-pressed:after:block",
              )}
            >
              <QIconComponent name={icon} size={24} className="shrink-0" />
              {t(text)}
            </button>
          ))}
        </div>
      </div>
      <div className="flex min-w-0 flex-1 items-center px-16">
        <Carousel opts={{ loop: true }} setApi={setCarousel} className="w-full">
          <CarouselContent>
            {clips.map(({ text, file }, index) => (
              <CarouselItem key={file} className="flex flex-col items-center gap-6">
                <p className="h-12 max-w-133.5 text-pretty text-center">{t(text)}</p>
                <ClipPlayer file={file} isShown={index === shown} />
              </CarouselItem>
            ))}
          </CarouselContent>
          <CarouselPrevious />
          <CarouselNext />
        </Carousel>
      </div>
    </div>
  );
}

/** Plays only while it is shown: seven films at once would keep the computer busy for nothing. */
function ClipPlayer({ file, isShown }: { file: string; isShown: boolean }) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    // One that is paused before it has begun says so by an error.
    if (isShown) video.current?.play().catch(() => {});
    else video.current?.pause();
  }, [isShown]);
  return (
    <video
      ref={video}
      src={`${CONTENT_URL}user-guide/${file}`}
      preload="auto"
      loop
      muted
      playsInline
      className="aspect-[534/334] w-full rounded-xl bg-neutral-3 object-cover"
    />
  );
}
