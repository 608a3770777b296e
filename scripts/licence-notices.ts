import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

/** The file of notices that the build writes, beside the page. */
export const NOTICES_FILE = "licences.txt";

/** Only its styles are in the page, where the build doesn't look for packages. */
const ONLY_STYLES = "tailwindcss";

const readPackage = (name: string, file: string) =>
  readFileSync(join("node_modules", name, file), "utf8");

/** Some packages name the MIT licence, and come without its text. */
export function completeNotices(notices: string, authorOf: (name: string) => string): string {
  const [permission = ""] = /Permission is hereby granted[\s\S]*?SOFTWARE\./.exec(notices) ?? [];
  return notices.replace(
    /^## (\S+) - .*\(MIT\)\n(?=\s*(?:^## |$(?![\s\S])))/gm,
    (heading, name) => `${heading}\nCopyright (c) ${authorOf(name)}\n\n${permission}\n`,
  );
}

export function licenceNotices(): Plugin {
  return {
    name: "licence-notices",
    apply: "build",
    writeBundle({ dir = "" }) {
      const path = join(dir, NOTICES_FILE);
      const { version, license } = JSON.parse(readPackage(ONLY_STYLES, "package.json"));
      const styles = `## ${ONLY_STYLES} - ${version} (${license})\n\n${readPackage(ONLY_STYLES, "LICENSE")}`;
      const notices = `${readFileSync(path, "utf8").trimEnd()}\n\n${styles}`;
      const authorOf = (name: string) => {
        const { author } = JSON.parse(readPackage(name, "package.json"));
        return author?.name ?? author ?? `the authors of ${name}`;
      };
      writeFileSync(path, completeNotices(notices, authorOf));
    },
  };
}
