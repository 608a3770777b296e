import { useAtomValue } from "jotai";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import {
  Button,
  Popover,
  PopoverContent,
  PopoverTrigger,
  Tabs,
  TabsContent,
  TabsList,
  TabsTrigger,
  useFollowedValue,
} from "#ui";
import { ColorSwatches } from "../../shared/color-swatches.tsx";
import { SliderWithInput } from "../../shared/slider-with-input.tsx";
import { useDraggedEdit } from "../../shared/use-dragged-edit.ts";
import { editDraft } from "../../state/history.ts";
import { draftAtom } from "../../state/model.ts";
import { projectMetaAtom } from "../../state/project.ts";
import type { MediaFile } from "../engine/blockmere.ts";
import {
  applyBackgroundBlur,
  applyBackgroundColor,
  applyBackgroundImage,
  BACKGROUND_COLORS,
  type Background,
  type BackgroundTab,
  backgroundOf,
  backgroundTabs,
  STRONGEST_BLUR,
} from "./background.ts";
import { BackgroundImage } from "./background-image.tsx";

interface BackgroundMenuProps {
  visible: boolean;
  /** Stores the picture in the engine, before the draft names it. */
  onSetImage: (image: MediaFile) => Promise<void>;
}

/** What fills the frame around the film. */
export function BackgroundMenu({ visible, onSetImage }: BackgroundMenuProps) {
  const { t } = useTranslation();
  const [film] = useAtomValue(draftAtom).main[0] ?? [];
  if (!visible || !film) return null;
  return (
    <Popover>
      <PopoverTrigger asChild>
        <Button size="sm" className="data-[state=open]:bg-neutral-5">
          {t("Background")}
        </Button>
      </PopoverTrigger>
      <PopoverContent side="top" align="end" className="h-50.5 w-60 p-3">
        <BackgroundTabs background={backgroundOf(film)} onSetImage={onSetImage} />
      </PopoverContent>
    </Popover>
  );
}

interface BackgroundTabsProps extends Pick<BackgroundMenuProps, "onSetImage"> {
  background: Background;
}

function BackgroundTabs({ background, onSetImage }: BackgroundTabsProps) {
  const { t } = useTranslation();
  const [tab, setTab] = useFollowedValue(background.tab);
  const editDragged = useDraggedEdit();
  const { color, blur, imagePath } = background;

  const setColor = (next: string, edit = editDraft) =>
    edit(({ main }) => applyBackgroundColor(main[0], next));
  const setBlur = (next: number, edit = editDraft) =>
    edit(({ main }) => applyBackgroundBlur(main[0], (next * STRONGEST_BLUR) / 100));
  const setImage = (path: string) => editDraft(({ main }) => applyBackgroundImage(main[0], path));

  /** A tab is a choice too: what it shows counts at once. */
  const applyTab: Record<BackgroundTab, () => void> = {
    color: () => setColor(color),
    blur: () => setBlur(blur),
    image: () => imagePath && setImage(imagePath),
  };
  const names: Record<BackgroundTab, string> = {
    color: t("Color"),
    blur: t("Blur"),
    image: t("Image"),
  };

  return (
    <Tabs
      value={tab}
      onValueChange={(value) => {
        const next = backgroundTabs.find((name) => name === value);
        if (!next) return;
        setTab(next);
        applyTab[next]();
      }}
    >
      <TabsList>
        {backgroundTabs.map((name) => (
          <TabsTrigger key={name} value={name}>
            {names[name]}
          </TabsTrigger>
        ))}
      </TabsList>
      <TabsContent value="color">
        <ColorSwatches
          value={color}
          onChange={(next) => setColor(next, editDragged)}
          colors={BACKGROUND_COLORS}
          className="grid grid-cols-5"
        />
      </TabsContent>
      <TabsContent value="blur">
        <SliderWithInput
          value={blur}
          onChange={(next) => setBlur(next, editDragged)}
          min={0}
          max={100}
          aria-label={t("Blur")}
        />
      </TabsContent>
      <TabsContent value="image" className="h-32">
        <BackgroundImage
          path={imagePath}
          onChange={async (image) => {
            const project = store.get(projectMetaAtom).project_id;
            await onSetImage(image);
            // Another one may be open by now.
            if (store.get(projectMetaAtom).project_id === project) setImage(image.filePath);
          }}
        />
      </TabsContent>
    </Tabs>
  );
}
