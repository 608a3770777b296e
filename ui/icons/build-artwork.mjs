// Writes artwork.generated.json: the shape of every icon, for a box of 1024 by 1024.
// Run it after a change of the table below: node ui/icons/build-artwork.mjs
import { readFileSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";

const { resolve } = createRequire(import.meta.url);
const phosphorFolder = join(dirname(resolve("@phosphor-icons/core")), "../assets");
const logoFolder = dirname(resolve("simple-icons/icons/x.svg"));

/** @param {string} file */
function readPath(file) {
  const path = readFileSync(file, "utf8").match(/ d="([^"]+)"/)?.[1];
  if (!path) throw new Error(`${file} holds no path`);
  return path;
}

/** @param {string} weight @param {string} name */
const phosphor = (weight, name) =>
  readPath(join(phosphorFolder, weight, `${name}${weight === "regular" ? "" : `-${weight}`}.svg`));

/** @param {string} path */
const fromBox256 = (path) => `<path transform="scale(4)" d="${path}"/>`;

/** For pictures. @param {string} name */
const line = (name) => fromBox256(phosphor("regular", name));
/** For plain strokes, which would look thin beside the pictures. @param {string} name */
const bold = (name) => fromBox256(phosphor("bold", name));
/** For marks of a state, and for the form that stands for "chosen". @param {string} name */
const solid = (name) => fromBox256(phosphor("fill", name));

/** @param {string} name */
const logo = (name) =>
  `<path transform="translate(64 64) scale(37.33)" d="${readPath(join(logoFolder, `${name}.svg`))}"/>`;

/** A logo that is a wide word, cut out of a square. @param {string} name */
const wordLogo = (name) =>
  '<path fill-rule="evenodd" transform="translate(154 154) scale(29.87)" d="' +
  `M3-3h18a6 6 0 0 1 6 6v18a6 6 0 0 1-6 6h-18a6 6 0 0 1-6-6v-18a6 6 0 0 1 6-6z${readPath(join(logoFolder, `${name}.svg`))}"/>`;

/** A picture made smaller to leave room for a spark at its top right. @param {string} name */
const generated = (name) =>
  `<path transform="translate(-40 240) scale(3.1)" d="${phosphor("regular", name)}"/>` +
  '<path d="M816 64q28 148 176 176q-148 28-176 176q-28-148-176-176q148-28 176-176z"/>';

/** The outline of a picture of the given size. @param {number} width @param {number} height */
function outline(width, height) {
  /** @param {number} inset @param {number} radius */
  const box = (inset, radius) => {
    const [w, h] = [width - 2 * inset, height - 2 * inset];
    const [x, y] = [(1024 - w) / 2, (1024 - h) / 2];
    const corner = `a${radius} ${radius} 0 0 1`;
    return (
      `M${x + radius} ${y}h${w - 2 * radius}${corner} ${radius} ${radius}v${h - 2 * radius}` +
      `${corner} -${radius} ${radius}h-${w - 2 * radius}${corner} -${radius} -${radius}` +
      `v-${h - 2 * radius}${corner} ${radius} -${radius}z`
    );
  };
  return `<path fill-rule="evenodd" d="${box(0, 80)}${box(68, 20)}"/>`;
}

const general = {
  basic_cur_conversation: line("chat-circle-dots"),
  common_system_closesmall: bold("x"),
  common_system_hide: line("eye-slash"),
};

const navigation = {
  captions: line("subtitles"),
  home: solid("house"),
  home_o: line("house"),
  marketing_o: line("megaphone"),
  music: line("music-notes"),
  resourcelibrary: solid("folder-open"),
  resourcelibrary_o: line("folder-open"),
  slice_o: line("film-strip"),
  style: line("palette"),
  trim: line("scissors"),
};

const system = {
  add1: bold("plus"),
  add_o_zoomin: line("magnifying-glass-plus"),
  ai_picture_photo: generated("image"),
  ai_video: generated("video"),
  aitrim: line("magic-wand"),
  arrow_enter02: line("key-return"),
  arrow_restore: line("arrow-u-up-right"),
  arrow_undo: line("arrow-u-up-left"),
  arrowdown_caretdown: bold("caret-down"),
  arrowleft_tree: bold("caret-left"),
  arrowright: line("arrow-right"),
  arrowright_tree: bold("caret-right"),
  arrowup_caretup: bold("caret-up"),
  attractive: line("star"),
  bold: bold("text-b"),
  broll: line("film-reel"),
  cc_caption: line("closed-captioning"),
  close: line("x"),
  collapse: line("caret-line-down"),
  collapse2: bold("caret-double-left"),
  comesoon: bold("clock"),
  configuration_settings: line("sliders-horizontal"),
  connect: line("headset"),
  copy: line("copy"),
  delete: line("trash"),
  delete02: line("backspace"),
  delete1: line("trash-simple"),
  delete_closesurface: solid("x-circle"),
  discord: logo("discord"),
  doublearrow_down: bold("caret-double-down"),
  doubletick: bold("checks"),
  download: line("download-simple"),
  edit: line("pencil-simple"),
  emoji: line("smiley"),
  eraser: line("eraser"),
  expend2: bold("caret-double-right"),
  eyecatching: line("shooting-star"),
  fire_m: solid("fire"),
  frame: '<rect x="224" y="32" width="576" height="960" rx="176"/>',
  help: line("question"),
  home_o: line("house-simple"),
  imagegenerationfailed: line("image-broken"),
  inspiration: line("lightbulb"),
  italic: bold("text-italic"),
  keyboardshortcut: line("keyboard"),
  language: line("translate"),
  languagecomprehension: line("brain"),
  layout_card: line("squares-four"),
  layout_list: line("list-bullets"),
  link: line("link"),
  loading: bold("circle-notch"),
  loading02: bold("spinner-gap"),
  logout: line("sign-out"),
  mergedown: line("arrows-merge"),
  minus_substraction_zoomout: line("magnifying-glass-minus"),
  more: bold("dots-three"),
  music02: line("music-note"),
  music_sound: line("music-notes-simple"),
  mute: line("speaker-x"),
  nextkeyframe: solid("skip-forward"),
  optimize: line("sparkle"),
  pause: solid("pause"),
  picture_photo: line("image"),
  portal_arrow_rightup: bold("arrow-up-right"),
  portal_computer: line("desktop"),
  portal_email: line("envelope-simple"),
  portal_waitlist: line("ticket"),
  previouskeyframe: solid("skip-back"),
  proportion_169: outline(896, 504),
  proportion_916: outline(504, 896),
  proportion_fullscreen: line("corners-out"),
  proportion_original: line("frame-corners"),
  redbook: wordLogo("xiaohongshu"),
  search_find: line("magnifying-glass"),
  sound: line("waveform"),
  spilt: line("square-split-horizontal"),
  start_begin: solid("play"),
  stylesetting: line("paint-brush"),
  text03: line("text-t"),
  tick: bold("check"),
  tick_surface: solid("check-circle"),
  tiktok: logo("tiktok"),
  trim: line("scissors"),
  trim02: solid("scissors"),
  twitter: logo("x"),
  upload: line("upload-simple"),
  uploading: line("cloud-arrow-up"),
  uploadsuccess: line("cloud-check"),
  video: line("video"),
  view_visible_show: line("eye"),
  volume: line("speaker-high"),
  warning: solid("warning"),
  web_b: line("globe"),
  wechat: logo("wechat"),
  weibo: logo("sinaweibo"),
  youtube_video: logo("youtube"),
};

/** @param {string} prefix @param {Record<string, string>} table */
const named = (prefix, table) =>
  Object.entries(table).map(([name, shape]) => [prefix + name, shape]);

const artwork = Object.fromEntries([
  ...Object.entries(general),
  ...named("lumora_common_nav_", navigation),
  ...named("lumora_common_system_", system),
]);
writeFileSync(
  new URL("artwork.generated.json", import.meta.url),
  `${JSON.stringify(artwork, null, 1)}\n`,
);
