/*
 * Keeps the words of the control bar in one table, a row for each key and a column for each
 * language, and cuts it into one map per language. The Chinese column becomes the defaults, which
 * `ControlsDeps.text` falls back on when the lookup gives nothing or an empty text. The English
 * and Spanish columns become dictionaries under the label of the controls plugin, the same label
 * that lookup uses. The maps are made once, as the module loads, so the table has to stand above
 * them.
 */
import { PluginLabel } from "../../plugin/known-plugins.ts";
import type { Dictionary } from "../../plugins/texts/i18n-plugin.ts";

/** The texts of the control bar, by the keys under which dictionaries have them. */
export const ControlsText = {
  PLAY: "play",
  PAUSE: "pause",
  REFRESH: "refresh",
  NEXT: "next",
  TURN_ON_LOOP: "turnOnLoop",
  TURN_OFF_LOOP: "turnOffLoop",
  LOOP: "loop",
  PLAYBACK_RATE_NORMAL: "playbackRateNromal",
  OPTIONS: "options",
  DOWNLOAD: "download",
  VIDEO_TRACK: "videoTrack",
  AUDIO_TRACK: "audioTrack",
  PLAYBACK_RATE: "playbackRate",
  PLAYBACK_RATE_SHORT: "playbackRateShort",
  PICTURE_IN_PICTURE: "pictureInPicture",
  EXIT_PICTURE_IN_PICTURE: "exitPictureInPicture",
  PLAY_INFO: "playInfo",
  MIRROR_IMAGE: "mirrorImage",
  ROTATE: "rotate",
  FULLSCREEN: "fullscreen",
  EXIT_FULLSCREEN: "exitFullscreen",
  WINDOW_FULLSCREEN: "windowFullscreen",
  EXIT_WINDOW_FULLSCREEN: "exitWindowFullscreen",
  AUTO: "auto",
  CURRENT_VOLUME: "currentVolume",
  CURRENTLY_MUTED: "currentlyMuted",
  SWITCH_TO_VIDEO: "switchToVideo",
  SWITCHING_TO_VIDEO: "switchingToVideo",
  SWITCHED_TO_VIDEO: "switchedToVideo",
  SWITCH_TO_AUDIO: "switchToAudio",
  SWITCHING_TO_AUDIO: "switchingToAudio",
  SWITCHED_TO_AUDIO: "switchedToAudio",
  FAIL: "fail",
  ERROR_PANEL_TITLE: "errorPanelTitle",
  ERROR_PANEL_RETRY_BTN: "errorPanelRetryBtn",
  LIVE: "live",
  RETURN_TO_LIVE: "returnToLive",
  PLAYBACK_POSITION: "playbackPosition",
} as const;

/**
 * The union of the values, such as "play", not of the constants' names, such as PLAY. As `texts`
 * is a record over this type, a new constant doesn't compile until it has a row with three texts.
 */
export type ControlsText = (typeof ControlsText)[keyof typeof ControlsText];

/** Each in Chinese, English and Spanish. */
const texts: Record<ControlsText, [chinese: string, english: string, spanish: string]> = {
  play: ["播放", "Play", "Reproducir"],
  pause: ["暂停", "Pause", "Pausa"],
  refresh: ["刷新", "Refresh", "Actualizar"],
  next: ["下一个", "Next", "Siguiente"],
  turnOnLoop: ["打开循环播放", "Turn on loop", "Activar bucle"],
  turnOffLoop: ["关闭循环播放", "Turn off loop", "Desactivar bucle"],
  loop: ["循环播放", "Loop", "Bucle"],
  playbackRateNromal: ["正常", "Normal", "Normal"],
  options: ["选项", "Options", "Opciones"],
  download: ["下载", "Download", "Descargar"],
  videoTrack: ["视频轨", "Video tracks", "Pistas de video"],
  audioTrack: ["音频轨", "Audio tracks", "Pistas de audio"],
  playbackRate: ["播放速度", "Playback speed", "Velocidad de reproducción"],
  playbackRateShort: ["倍速", "Speed", "Velocidad"],
  pictureInPicture: ["画中画", "Picture in picture", "Imagen en imagen"],
  exitPictureInPicture: ["退出画中画", "Exit picture in picture", "Salir de imagen en imagen"],
  playInfo: ["视频信息", "Play info", "Información de reproducción"],
  mirrorImage: ["镜像画面", "Mirror image", "Imagen espejo"],
  rotate: ["旋转画面", "Rotate", "Rotar"],
  fullscreen: ["全屏", "Fullscreen", "Pantalla completa"],
  exitFullscreen: ["退出全屏", "Exit fullscreen", "Salir de pantalla completa"],
  windowFullscreen: ["网页全屏", "Window fullscreen", "Pantalla completa de ventana"],
  exitWindowFullscreen: [
    "退出网页全屏",
    "Exit window fullscreen",
    "Salir de pantalla completa de ventana",
  ],
  auto: ["自动", "Auto", "Automático"],
  currentVolume: ["当前音量", "Current volume", "Volumen actual"],
  currentlyMuted: ["当前静音", "Currently muted", "Actualmente silenciado"],
  switchToVideo: ["切换到", "Switch to", "Cambiar a video"],
  switchingToVideo: ["正在切换", "Switching to", "Cambiando a video"],
  switchedToVideo: ["已切换", "Switched to", "Cambiado a video"],
  switchToAudio: ["切换到", "Switch to", "Cambiar a audio"],
  switchingToAudio: ["正在切换", "Switching to", "Cambiando a audio"],
  switchedToAudio: ["已切换", "Switched to", "Cambiado a audio"],
  fail: ["失败", "Fail", "Error"],
  errorPanelTitle: [
    "播放出错了",
    "Video loading failed, please try again later.",
    "Error al cargar el video, por favor inténtelo de nuevo más tarde.",
  ],
  errorPanelRetryBtn: ["点击重试", "Click Retry", 'Haz clic en Reintentar"'],
  live: ["直播中", "Live", "En vivo"],
  returnToLive: ["返回直播", "Return to Live", "Volver a En vivo"],
  playbackPosition: ["播放进度", "Playback position", "Posición de reproducción"],
};

/**
 * Cuts one column out of the table. The number is the position in each row, so the order Chinese,
 * English, Spanish must stay as it is: for the key "pause", 0 gives "暂停", 1 gives "Pause" and 2
 * gives "Pausa". `Object.fromEntries` forgets which keys there are, so it is the type of `texts`,
 * not that of the result, that makes sure none is left out.
 */
const textsIn = (language: 0 | 1 | 2) =>
  Object.fromEntries(Object.entries(texts).map(([key, all]) => [key, all[language]]));

/** Where no dictionary has a text. */
export const DEFAULT_CONTROLS_TEXTS = textsIn(0);

/** For the options of the text plugin. */
export const CONTROLS_LANG_DICT: Dictionary[] = [
  { lang: "en", map: { [PluginLabel.CONTROLS]: textsIn(1) } },
  { lang: "es", map: { [PluginLabel.CONTROLS]: textsIn(2) } },
];
