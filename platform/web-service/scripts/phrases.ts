import type { Language } from "./language.ts";

/** How a script opens. */
export type Hook = "question" | "problem" | "story" | "news";
export const hooks: Hook[] = ["question", "problem", "story", "news"];

/** What frames the user's own sentences. Names in braces are filled in. */
interface Phrases {
  /** A heading and two openings for each way. */
  hooks: Record<Hook, readonly [title: string, ...openings: [string, string]]>;
  audience: string;
  /** Before a sentence that is said again. */
  again: string;
  closings: readonly [string, string, string, string];
}

export const phrases: Record<Language, Phrases> = {
  en: {
    hooks: {
      question: [
        "Question",
        "Have you been looking for something like {subject}?",
        "What would your day be like with {subject}?",
      ],
      problem: [
        "Problem and solution",
        "Tired of making do? Here is {subject}.",
        "Some problems need just one good answer: {subject}.",
      ],
      story: [
        "Little story",
        "Last week a friend showed me {subject}, and I had to tell you about it.",
        "It began on an ordinary day, with {subject}.",
      ],
      news: ["News", "Good news: {subject} is here!", "Now is the moment for {subject}."],
    },
    audience: "Made for {audience}.",
    again: "Remember: {sentence}",
    closings: [
      "Try it today!",
      "Take a closer look now.",
      "Tell a friend who would like it.",
      "Make it yours today.",
    ],
  },
  zh: {
    hooks: {
      question: ["提问", "你是不是也一直在找{subject}？", "有了{subject}，你的一天会有什么不同？"],
      problem: [
        "问题与解决",
        "不想再将就了吗？来看看{subject}。",
        "有些烦恼，只需要一个好答案：{subject}。",
      ],
      story: [
        "小故事",
        "上周朋友给我看了{subject}，我一定要告诉你。",
        "故事从平常的一天开始，主角是{subject}。",
      ],
      news: ["新消息", "好消息：{subject}来了！", "现在正是选择{subject}的时候。"],
    },
    audience: "专为{audience}准备。",
    again: "请记住：{sentence}",
    closings: [
      "今天就试试吧！",
      "现在就来了解一下。",
      "也告诉身边喜欢它的朋友。",
      "今天就把它带回家。",
    ],
  },
  pt: {
    hooks: {
      question: [
        "Pergunta",
        "Você estava procurando algo como {subject}?",
        "Como seria o seu dia com {subject}?",
      ],
      problem: [
        "Problema e solução",
        "Cansado de se virar como dá? Conheça {subject}.",
        "Alguns problemas pedem uma só resposta: {subject}.",
      ],
      story: [
        "Pequena história",
        "Na semana passada um amigo me mostrou {subject}, e eu precisava contar para você.",
        "Tudo começou em um dia comum, com {subject}.",
      ],
      news: ["Novidade", "Boa notícia: {subject} chegou!", "Agora é a hora de {subject}."],
    },
    audience: "Feito para {audience}.",
    again: "Lembre-se: {sentence}",
    closings: [
      "Experimente hoje!",
      "Veja mais de perto agora.",
      "Conte a um amigo que vai gostar.",
      "Garanta o seu hoje.",
    ],
  },
  es: {
    hooks: {
      question: [
        "Pregunta",
        "¿Estabas buscando algo como {subject}?",
        "¿Cómo sería tu día con {subject}?",
      ],
      problem: [
        "Problema y solución",
        "¿Cansado de conformarte? Aquí está {subject}.",
        "Algunos problemas piden una sola respuesta: {subject}.",
      ],
      story: [
        "Pequeña historia",
        "La semana pasada un amigo me enseñó {subject}, y tenía que contártelo.",
        "Todo empezó un día cualquiera, con {subject}.",
      ],
      news: [
        "Novedad",
        "Buenas noticias: ¡ya está aquí {subject}!",
        "Ahora es el momento de {subject}.",
      ],
    },
    audience: "Pensado para {audience}.",
    again: "Recuerda: {sentence}",
    closings: [
      "¡Pruébalo hoy!",
      "Míralo más de cerca ahora.",
      "Cuéntaselo a un amigo al que le guste.",
      "Hazlo tuyo hoy.",
    ],
  },
  fr: {
    hooks: {
      question: [
        "Question",
        "Vous cherchiez quelque chose comme {subject} ?",
        "À quoi ressemblerait votre journée avec {subject} ?",
      ],
      problem: [
        "Problème et solution",
        "Assez de faire avec ? Voici {subject}.",
        "Certains problèmes n'ont qu'une bonne réponse : {subject}.",
      ],
      story: [
        "Petite histoire",
        "La semaine dernière, un ami m'a montré {subject}, et il fallait que je vous en parle.",
        "Tout a commencé un jour ordinaire, avec {subject}.",
      ],
      news: [
        "Nouveauté",
        "Bonne nouvelle : {subject}, c'est maintenant !",
        "C'est le moment de découvrir {subject}.",
      ],
    },
    audience: "Conçu pour {audience}.",
    again: "À retenir : {sentence}",
    closings: [
      "Essayez dès aujourd'hui !",
      "Regardez de plus près.",
      "Parlez-en à un ami qui aimera.",
      "Faites-vous plaisir aujourd'hui.",
    ],
  },
  de: {
    hooks: {
      question: [
        "Frage",
        "Haben Sie so etwas gesucht: {subject}?",
        "Was wäre heute anders mit {subject}?",
      ],
      problem: [
        "Problem und Lösung",
        "Keine Lust mehr auf Notlösungen? Hier ist {subject}.",
        "Manche Probleme brauchen nur eine gute Antwort: {subject}.",
      ],
      story: [
        "Kleine Geschichte",
        "Letzte Woche hat mir ein Freund etwas gezeigt, das ich Ihnen erzählen muss: {subject}.",
        "Es begann an einem ganz normalen Tag, mit {subject}.",
      ],
      news: [
        "Neuigkeit",
        "Gute Nachricht, jetzt gibt es das: {subject}!",
        "Jetzt ist der richtige Moment: {subject}.",
      ],
    },
    audience: "Gemacht für: {audience}.",
    again: "Nicht vergessen: {sentence}",
    closings: [
      "Probieren Sie es heute aus!",
      "Schauen Sie jetzt genauer hin.",
      "Erzählen Sie es jemandem, dem es gefällt.",
      "Holen Sie es sich noch heute.",
    ],
  },
  ja: {
    hooks: {
      question: [
        "しつもん",
        "{subject}をさがしていませんか？",
        "{subject}があったら、まいにちはどうかわるでしょう？",
      ],
      problem: [
        "なやみとこたえ",
        "がまんはもうおわり。これが{subject}です。",
        "そのなやみ、こたえはひとつ。{subject}です。",
      ],
      story: [
        "ちいさなはなし",
        "せんしゅう、ともだちが{subject}をおしえてくれました。",
        "いつものいちにちが、{subject}でかわりました。",
      ],
      news: ["おしらせ", "いいおしらせです。{subject}がとうじょう！", "いまこそ、{subject}です。"],
    },
    audience: "{audience}のみなさんへ。",
    again: "わすれないでください。{sentence}",
    closings: [
      "きょう、ためしてみてください！",
      "いますぐ、チェックしてください。",
      "ともだちにもおしえてあげてください。",
      "きょうから、あなたのものに。",
    ],
  },
  ko: {
    hooks: {
      question: [
        "질문",
        "혹시 이런 것을 찾고 계셨나요? 바로 {subject}입니다.",
        "{subject}, 함께라면 하루가 어떻게 달라질까요?",
      ],
      problem: [
        "문제와 해결",
        "이제 그만 참으세요. 여기 {subject} 있습니다.",
        "어떤 고민에는 좋은 답 하나면 충분합니다. {subject}입니다.",
      ],
      story: [
        "작은 이야기",
        "지난주에 친구가 보여 준 것을 꼭 말씀드리고 싶어요. 바로 {subject}입니다.",
        "평범한 어느 날, {subject} 이야기가 시작되었습니다.",
      ],
      news: [
        "새 소식",
        "좋은 소식입니다. {subject}, 드디어 나왔습니다!",
        "지금이 바로 {subject} 만날 때입니다.",
      ],
    },
    audience: "{audience}, 바로 여러분을 위한 것입니다.",
    again: "기억하세요. {sentence}",
    closings: [
      "오늘 바로 사용해 보세요!",
      "지금 자세히 살펴보세요.",
      "좋아할 친구에게도 알려 주세요.",
      "오늘 바로 만나 보세요.",
    ],
  },
};
