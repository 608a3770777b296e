import type { WebService } from "#platform/web-service";
import { makeClip } from "./media-maker.ts";
import { SPOKEN_WORDS } from "./spoken-film.ts";

/** Gives an account a project over "spoken.mp4" whose words have exact times, and answers its id. */
export async function addSampleProject(service: WebService, email: string): Promise<string> {
  const words = SPOKEN_WORDS.map(({ text, punctuation = "", ...times }) => ({
    ...times,
    text: text + punctuation,
  }));
  return service.addProject(email, await makeClip("spoken.mp4"), words);
}
