/*
 * Lays out the sections of the kit one below the other under a switch between a dark and a light
 * theme. The sections come from a fixed record, joined with those the caller passes in, and each
 * title serves as heading, key and, in lower case, as the id to jump to. The theme is kept twice,
 * as state for this page's main element and as a class on the document's root, and chooseTheme
 * changes both together.
 */
import { type ComponentType, useState } from "react";
import { cn } from "../cn.ts";
import { ToggleGroup, ToggleGroupItem } from "../toggle-group.tsx";
import { Buttons } from "./sections/buttons.tsx";
import { Carousels } from "./sections/carousels.tsx";
import { Choices } from "./sections/choices.tsx";
import { Colours } from "./sections/colours.tsx";
import { Fields } from "./sections/fields.tsx";
import { Forms } from "./sections/forms.tsx";
import { Icons } from "./sections/icons.tsx";
import { Menus } from "./sections/menus.tsx";
import { Overlays } from "./sections/overlays.tsx";
import { Scrolling } from "./sections/scrolling.tsx";
import { Sidebars } from "./sections/sidebars.tsx";
import { Values } from "./sections/values.tsx";

/**
 * The order here is the order on the page, after the sections from outside. A title given in both
 * places shows the kit's own section, since this record is spread last.
 */
const sections = {
  Colours,
  Buttons,
  Fields,
  Forms,
  Values,
  Choices,
  Overlays,
  Menus,
  Scrolling,
  Sidebars,
  Carousels,
  Icons,
};

interface KitPageProps {
  /** Sections by title, for widgets that know more than the kit may. */
  more?: Record<string, ComponentType>;
}

/** Shows every widget and icon of the kit, for whoever works on them. */
export function KitPage({ more = {} }: KitPageProps) {
  // Has to match the class the root element starts with: classList.replace changes nothing when
  // the old class is missing.
  const [theme, setTheme] = useState("dark");

  const chooseTheme = (next: string) => {
    // An empty choice would leave the page without a theme, and classList.replace throws on an
    // empty name.
    if (!next) return;
    // Panels open at the end of the page, so the whole page changes with the choice.
    document.documentElement.classList.replace(theme, next);
    setTheme(next);
  };

  return (
    <main className={cn("min-h-screen bg-background text-sm", theme)}>
      <div className="mx-auto flex max-w-6xl flex-col gap-12 p-8">
        <header className="flex items-center justify-between">
          <h1 className="font-semibold text-2xl">Widgets and icons</h1>
          <ToggleGroup type="single" value={theme} onValueChange={chooseTheme}>
            <ToggleGroupItem value="dark">Dark</ToggleGroupItem>
            <ToggleGroupItem value="light">Light</ToggleGroupItem>
          </ToggleGroup>
        </header>
        {Object.entries<ComponentType>({ ...more, ...sections }).map(([title, Section]) => (
          <section key={title} id={title.toLowerCase()} className="flex flex-col gap-4">
            <h2 className="border-b pb-2 font-medium text-lg">{title}</h2>
            <Section />
          </section>
        ))}
      </div>
    </main>
  );
}
