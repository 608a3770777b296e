/** Stands where an entry has no picture yet, or never will: dark, with a glow in two corners. */
export const darkPanel =
  "size-full bg-[#17161f] bg-[radial-gradient(circle_at_0%_100%,#6d4bd880,transparent_55%),radial-gradient(circle_at_100%_0%,#1f9c9880,transparent_55%)] text-white";
