import type { SKRSContext2D } from "@napi-rs/canvas";
import type { CampaignExamples, TextToVideoRequest } from "#app/contract";

type SeasonName = TextToVideoRequest["source"];

/** How the films of a campaign look, and what it offers to begin with. */
export interface Season {
  /** Of the moving ground. */
  colours: readonly string[];
  /** Draws one of the things that rise in front of it: at this place, so large. */
  ornament: (context: SKRSContext2D, x: number, y: number, size: number) => void;
  /** Where the page's answer holds the examples. */
  list: keyof CampaignExamples;
  /** Prompts by the languages of the page. */
  examples: readonly Readonly<Record<"en" | "zh" | "pt-BR", string>>[];
}

export const seasons: Readonly<Record<SeasonName, Season>> = {
  CNY: {
    colours: ["#8f0f14", "#d8262c", "#f08a24", "#6e0a18"],
    ornament: drawLantern,
    list: "spring_festival",
    examples: [
      {
        en: 'Times Square at night, and on its largest billboard: "Happy Spring Festival!"',
        zh: "夜晚的时代广场，最大的屏幕上写着：“春节快乐！”",
        "pt-BR": 'A Times Square à noite e, no maior painel: "Feliz Festival da Primavera!"',
      },
      {
        en: 'Lights dance over Victoria Harbour and write: "Luck and health for your family"',
        zh: "维多利亚港上空灯光舞动，写出：“阖家幸福安康”",
        "pt-BR": 'Luzes dançam sobre o porto Victoria e escrevem: "Sorte e saúde para a família"',
      },
      {
        en: 'A thousand drones over Dubai draw a red lantern and the words: "A bright new year"',
        zh: "迪拜上空一千架无人机拼出红灯笼和文字：“新年大吉”",
        "pt-BR": 'Mil drones sobre Dubai desenham uma lanterna vermelha e: "Um ano novo brilhante"',
      },
    ],
  },
  VALENTINE: {
    colours: ["#7d1f6b", "#e0487f", "#f78fb0", "#5a2a8f"],
    ornament: drawHeart,
    list: "valentine",
    examples: [
      {
        en: 'Times Square stops for a moment. The billboard says: "Anna, be my Valentine"',
        zh: "时代广场为此刻停留，大屏上写着：“安娜，情人节快乐”",
        "pt-BR": 'A Times Square para por um momento. O painel diz: "Ana, seja minha namorada"',
      },
      {
        en: 'Drones over Dubai form a beating heart and the words: "You and me"',
        zh: "迪拜上空的无人机组成跳动的心和文字：“你和我”",
        "pt-BR": 'Drones sobre Dubai formam um coração que pulsa e as palavras: "Você e eu"',
      },
      {
        en: 'Every window of an office tower lights up: "I love you"',
        zh: "写字楼的每一扇窗亮起：“我爱你”",
        "pt-BR": 'Todas as janelas de um prédio se acendem: "Eu te amo"',
      },
      {
        en: 'Soft snow falls on two people under one umbrella: "Warm with you"',
        zh: "细雪落在同一把伞下的两个人身上：“有你就温暖”",
        "pt-BR": 'Neve leve cai sobre duas pessoas sob um guarda-chuva: "Com você é quente"',
      },
    ],
  },
};

function drawLantern(context: SKRSContext2D, x: number, y: number, size: number): void {
  context.fillStyle = "#ffd479";
  context.fillRect(x - size * 0.2, y - size * 0.46, size * 0.4, size * 0.92);
  const glow = context.createRadialGradient(x, y, 0, x, y, size * 0.6);
  glow.addColorStop(0, "#ffb259");
  glow.addColorStop(1, "#d3222a");
  context.fillStyle = glow;
  context.beginPath();
  context.ellipse(x, y, size * 0.5, size * 0.38, 0, 0, 2 * Math.PI);
  context.fill();
  context.strokeStyle = "#ffd479";
  context.lineWidth = size * 0.025;
  for (const part of [0.18, 0.36]) {
    context.beginPath();
    context.ellipse(x, y, size * part, size * 0.38, 0, 0, 2 * Math.PI);
    context.stroke();
  }
  context.beginPath();
  context.moveTo(x, y + size * 0.46);
  context.lineTo(x, y + size * 0.8);
  context.stroke();
}

function drawHeart(context: SKRSContext2D, x: number, y: number, size: number): void {
  const colour = context.createLinearGradient(x, y - size / 2, x, y + size / 2);
  colour.addColorStop(0, "#ffc2d8");
  colour.addColorStop(1, "#f0447c");
  context.fillStyle = colour;
  context.beginPath();
  context.moveTo(x, y + size * 0.45);
  context.bezierCurveTo(
    x - size * 0.9,
    y - size * 0.1,
    x - size * 0.35,
    y - size * 0.7,
    x,
    y - size * 0.2,
  );
  context.bezierCurveTo(
    x + size * 0.35,
    y - size * 0.7,
    x + size * 0.9,
    y - size * 0.1,
    x,
    y + size * 0.45,
  );
  context.fill();
}
