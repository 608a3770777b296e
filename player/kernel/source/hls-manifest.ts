import type { HlsManifestParsedData } from "../bus/kernel-events.ts";
import { defaultIndex, PlaylistLevel } from "./level.ts";
import { type AudioGroup, M3u8Parser } from "./m3u8-parser.ts";
import { joinMirroredTracks, joinMirrors } from "./mirrors.ts";

/** Reads the playlist that names all levels and tracks; nothing when it names no level. */
export function readHlsManifest(text: string, baseUrl: string): HlsManifestParsedData | undefined {
  const variants = M3u8Parser.parseMasterPlaylist(text, baseUrl);
  const withPictures = variants.filter((level) => !isOnlySound(level));
  const joined = joinMirrors(withPictures.length > 0 ? withPictures : variants);
  const levels = joined.map(({ level }) => level);
  const [first] = levels;
  if (!first) return undefined;
  const groups = levels.map<AudioGroup>(({ attrs, audioCodec }, index) => ({
    id: attrs?.AUDIO ?? index,
    codec: audioCodec,
  }));
  const sounds = M3u8Parser.parseMasterPlaylistMedia(text, baseUrl, "AUDIO", groups);
  // Without pictures the levels are the sound themselves.
  const audioTracks = withPictures.length > 0 ? joinMirroredTracks("AUDIO", sounds, joined) : [];
  const subtitles = M3u8Parser.parseMasterPlaylistMedia(text, baseUrl, "SUBTITLES", groups);
  const subtitleTracks = joinMirroredTracks("SUBTITLES", subtitles, joined);
  const areSeparate = audioTracks.length > 0 && audioTracks.every(({ url }) => url[0] !== "");
  // The levels have sound of their own, which is one more track to choose.
  if (areSeparate && first.audioCodec && !first.attrs?.AUDIO) audioTracks.unshift(embeddedTrack());
  return { levels, audioTracks, subtitleTracks, def: defaultIndex(levels) };
}

/** Films offer such a variant for weak connections. Chosen among the others it would end the picture. */
function isOnlySound({ audioCodec, videoCodec, width }: PlaylistLevel): boolean {
  return audioCodec !== "" && videoCodec === "" && width === undefined;
}

function embeddedTrack(): PlaylistLevel {
  const track = new PlaylistLevel("");
  track.type = "main";
  track.name = "main";
  track.id = -1;
  return track;
}
