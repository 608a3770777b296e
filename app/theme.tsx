/*
 * Holds the chosen theme for the components below the provider and puts it on the page. The first
 * value comes from local storage, else from the default. A change is stored, then set as state,
 * and the new state swaps the class on the root element.
 */
import { type ComponentProps, createContext, use, useLayoutEffect, useMemo, useState } from "react";

type Theme = "light" | "dark" | "system";

const THEME_KEY = "lumora-theme";

interface ThemeState {
  theme: Theme;
  /** Changes the theme now and for later starts. */
  setTheme(theme: Theme): void;
}

const ThemeContext = createContext<ThemeState | undefined>(undefined);

export function useTheme(): ThemeState {
  const state = use(ThemeContext);
  if (!state) throw new Error("The theme is asked for outside of ThemeProvider.");
  return state;
}

/**
 * Any other stored text gives undefined, so the provider falls back to its default.
 */
function storedTheme(key: string): Theme | undefined {
  const stored = localStorage.getItem(key);
  return stored === "light" || stored === "dark" || stored === "system" ? stored : undefined;
}

const systemTheme = () => (matchMedia("(prefers-color-scheme: dark)").matches ? "dark" : "light");

interface ThemeProviderProps extends Omit<ComponentProps<typeof ThemeContext>, "value"> {
  defaultTheme?: Theme;
  storageKey?: string;
}

/** Marks the root element with the theme's class; the system's preference is read only then. */
export function ThemeProvider({
  defaultTheme = "system",
  storageKey = THEME_KEY,
  ...rest
}: ThemeProviderProps) {
  const [theme, setTheme] = useState(() => storedTheme(storageKey) ?? defaultTheme);

  // A layout effect runs before the browser paints, so a change doesn't flash the former theme.
  useLayoutEffect(() => {
    const { classList } = document.documentElement;
    classList.remove("light", "dark");
    classList.add(theme === "system" ? systemTheme() : theme);
  }, [theme]);

  const state = useMemo<ThemeState>(
    () => ({
      theme,
      setTheme(next) {
        localStorage.setItem(storageKey, next);
        // This is the state's setter, not the method around it: a method's name is not in scope in
        // its own body.
        setTheme(next);
      },
    }),
    [theme, storageKey],
  );
  return <ThemeContext {...rest} value={state} />;
}
