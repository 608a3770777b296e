/**
 * ffmpeg's filter that keeps a sound in step with its pictures: silence stands where it begins late or has a
 * hole, and where films were joined without encoding, the rest of each one's last samples is cut off. Times in
 * files are rounded to a millisecond; smaller differences are none.
 */
export const SOUND_IN_STEP = "aresample=async=1:first_pts=0:min_hard_comp=0.002";
