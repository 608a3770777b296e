/**
 * For the environment of a program that takes and frees megabytes all the time: lets the C library keep them.
 * Else it fetches each block anew from the system, which takes longer than the work. Blocks above 32 MB can't be
 * kept everywhere.
 */
export const keepMemory = {
  MALLOC_MMAP_THRESHOLD_: String(32 * 1024 ** 2),
  MALLOC_TRIM_THRESHOLD_: "2000000000",
};
