import { type Destroyable, LiveShiftType, StreamType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { PlaylistLevel } from "../source/level.ts";
import { placeLater } from "./level-helper.ts";
import { MediaClock } from "./media-clock.ts";
import type { FollowedTracks } from "./track-stream.ts";

/** Fragments of pictures and of sound that belong together don't begin exactly alike. */
const MAX_SOUND_ERROR_SEC = 0.2;

type Parts = Pick<
  KernelContext,
  "currentTime" | "evt" | "getLiveDelay" | "isLiveShift" | "logger" | "mse" | "stat"
>;

/** Lays the playlists of a live programme on one timeline: pictures and sound may come apart. */
export class TrackAlignment implements Destroyable {
  /** Pictures and sound have got their first fragments. */
  hasBegun = false;
  /** Where media time 0 lies in the programme, in ms since 1970, if the playlists tell. */
  private zeroDate: number | undefined;
  /** Tells how pictures and sound lie to each other where the playlists don't. */
  private clock: MediaClock | undefined;

  constructor(
    private readonly context: Parts,
    private readonly tracks: FollowedTracks,
  ) {}

  destroy(): void {
    this.clock?.destroy();
  }

  /** The playlists hold only what lies around a time in the programme. */
  get isAskedByTime(): boolean {
    return this.context.stat.recordingType === LiveShiftType.VESK2;
  }

  /** A playlist that comes later, or is asked for by time, begins anywhere in the programme. */
  place(level: PlaylistLevel, type: StreamType): void {
    const { liveShiftOffset = 0, liveStartTime } = this.context.stat;
    const date = level.fragments[0]?.programDateTime;
    if (this.isAskedByTime) this.zeroDate = liveStartTime;
    if (date && this.zeroDate !== undefined) placeLater(level, (date - this.zeroDate) / 1000);
    else if (this.isAskedByTime) placeLater(level, liveShiftOffset / 1000);
    else if (this.hasBegun && type === StreamType.AUDIO) this.placeWithPictures(level);
  }

  /** Sound that is chosen on the way, where no date tells which pictures it belongs to: the media will. */
  private placeWithPictures(sound: PlaylistLevel): void {
    const pictures = this.tracks.streamOf(StreamType.MAIN)?.level;
    const [picture] = pictures?.fragments ?? [];
    if (!pictures?.live || !picture) return;
    placeLater(sound, picture.start - (sound.fragments[0]?.start ?? 0));
    this.compareMedia();
  }

  /** Live pictures and sound that come apart need not begin at the same time. */
  begin(): void {
    const main = this.tracks.streamOf(StreamType.MAIN)?.level;
    const audio = this.tracks.streamOf(StreamType.AUDIO);
    if (!main?.hasFrag || audio?.level?.hasFrag === false) return;
    this.hasBegun = true;
    if (!main.live || this.isAskedByTime) return;
    const [picture] = main.fragments;
    const sound = audio?.level?.fragments[0];
    const { isLiveShift, stat } = this.context;
    if (picture && sound && audio?.level) {
      const { programDateTime: pictureDate } = picture;
      const { programDateTime: soundDate } = sound;
      const isDated = pictureDate && soundDate;
      const distance = isDated ? (soundDate - pictureDate) / 1000 : 0;
      const lead = distance - (sound.start - picture.start);
      placeLater(lead > 0 ? audio.level : main, Math.abs(lead));
      if (!isLiveShift) stat.startFrom(Math.max(picture.start, sound.start));
      if (!isDated) this.compareMedia();
    }
    const start = this.startBehindEdge(main);
    if (!isLiveShift && start > Math.max(picture?.start ?? 0, stat.startFromSec))
      stat.startFrom(start);
    this.followDates(main);
  }

  /** The pictures' time goes on where their playlist has left something out, so what comes later is laid by their last date. */
  followDates({ fragments }: PlaylistLevel): void {
    const { programDateTime: date, start = 0 } = fragments.at(-1) ?? {};
    if (this.hasBegun && !this.isAskedByTime && date) this.zeroDate = date - 1000 * start;
  }

  /** The fragment that is on air so long before the edge as viewers of the programme stay behind it. */
  private startBehindEdge({ fragments }: PlaylistLevel): number {
    const { start: last = 0, duration = 0 } = fragments.at(-1) ?? {};
    const wanted = last + duration - this.context.getLiveDelay() / 1000;
    return fragments.findLast(({ start }) => start <= wanted + MAX_SOUND_ERROR_SEC)?.start ?? 0;
  }

  /** A playlist has taken over, or has a gap: what the media have told before may not hold for it. */
  renew(): void {
    if (this.clock) this.compareMedia();
  }

  private compareMedia(): void {
    this.clock?.destroy();
    this.clock = new MediaClock(this.context.evt, (sec) => this.beginAgain(sec));
  }

  /** The media have told that the sound belongs so many seconds later than it is. */
  private beginAgain(lead: number): void {
    const { currentTime, logger, mse } = this.context;
    const main = this.tracks.streamOf(StreamType.MAIN)?.level;
    const audio = this.tracks.streamOf(StreamType.AUDIO)?.level;
    const distance = Math.abs(lead);
    logger.i("multipart", "sound is early by", lead);
    // Tracks that are further apart have clocks of their own.
    if (!main || !audio || distance < MAX_SOUND_ERROR_SEC || distance > main.totalduration) return;
    placeLater(lead > 0 ? audio : main, distance);
    mse?.clean();
    this.tracks.startFrom(currentTime + distance);
  }
}
