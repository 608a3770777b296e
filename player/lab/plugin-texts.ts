import type { Dictionary } from "#player/view/plugins";

/** Of the plugins whose texts are left to the page. */
export const pluginTexts: Dictionary[] = [
  {
    lang: "en",
    map: {
      PlayInfoPlugin: { playInfo: "Play info", copied: "Copied", copyFailed: "Not copied" },
      RotatePlugin: {
        rotateClockwise: "Rotate clockwise",
        rotateCounterClockwise: "Rotate counterclockwise",
        mirrorImage: "Mirror image",
      },
    },
  },
  {
    lang: "es",
    map: {
      PlayInfoPlugin: {
        playInfo: "Información de reproducción",
        copied: "Copiado",
        copyFailed: "No se ha copiado",
      },
      RotatePlugin: {
        rotateClockwise: "Girar a la derecha",
        rotateCounterClockwise: "Girar a la izquierda",
        mirrorImage: "Imagen espejo",
      },
    },
  },
  { lang: "zh", map: { RotatePlugin: { mirrorImage: "镜像画面" } } },
];
