import pack from "virtual:text-pack";

/**
 * The texts that ship with the application, from the files in texts/, one for each area.
 *
 * To add a text: write it in the screen as `t("Save draft")`, then put
 * `"Save draft": { "zh": "…", "pt-BR": "…" }` into the file of its area, or into common.json when
 * several areas show it. A new area just gets a new file. `en` is needed only where English shows
 * something other than the source text, as for a key like "home.hero.slogan". `npm run lint` names
 * the texts that are still missing.
 */
export const builtInPack = pack;
