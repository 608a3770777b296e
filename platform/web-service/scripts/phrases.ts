import type { Language } from "./language.ts";

/** How a script opens. */
export type Hook = "question" | "problem" | "story" | "news";
export const hooks: Hook[] = ["question", "problem", "story", "news"];

/**
 * What frames the user's own sentences. Names in braces are filled in.
 *
 * A subject may be one thing or many, of any gender, with or without an article, and its name may end with a
 * mark of its own: "Cloud Runner shoes", "Wow!". So it stands alone at the end of its sentence, whose full stop
 * is left out here, and no other word speaks of it: neither a verb that would agree with it nor an "it".
 */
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
        "Looking for something better? Here's the answer: {subject}",
        "What would make your day better? Maybe this: {subject}",
      ],
      problem: [
        "Problem and solution",
        "Tired of making do? There's a better way: {subject}",
        "Sometimes all you need is one good idea: {subject}",
      ],
      story: [
        "Little story",
        "Last week a friend gave me a tip worth sharing: {subject}",
        "It was an ordinary day. Then I found this: {subject}",
      ],
      news: [
        "News",
        "We have good news for you: {subject}",
        "Now is the moment for something new: {subject}",
      ],
    },
    audience: "Made for {audience}.",
    again: "Remember: {sentence}",
    closings: [
      "See for yourself today!",
      "Take a closer look now.",
      "Tell your friends, too.",
      "Don't wait until tomorrow.",
    ],
  },
  zh: {
    hooks: {
      question: [
        "提问",
        "还在寻找更好的选择吗？答案就在这里：{subject}",
        "怎样才能让每一天更美好？不妨看看{subject}",
      ],
      problem: [
        "问题与解决",
        "不想再将就了吗？来看看{subject}",
        "有些烦恼，只需要一个好答案：{subject}",
      ],
      story: ["小故事", "上周朋友向我推荐了{subject}", "故事从平常的一天开始，主角是{subject}"],
      news: ["新消息", "好消息来了：{subject}", "现在就来认识一下{subject}"],
    },
    audience: "专为{audience}准备。",
    again: "请记住：{sentence}",
    closings: ["今天就试试吧！", "现在就来了解一下。", "也告诉身边的朋友吧。", "别等到明天。"],
  },
  pt: {
    hooks: {
      question: [
        "Pergunta",
        "Procurando algo melhor? A resposta está aqui: {subject}",
        "O que deixaria o seu dia melhor? Talvez isto: {subject}",
      ],
      problem: [
        "Problema e solução",
        "Cansou de se virar como dá? Existe um jeito melhor: {subject}",
        "Às vezes, basta uma boa ideia: {subject}",
      ],
      story: [
        "Pequena história",
        "Na semana passada recebi uma dica que vale a pena compartilhar: {subject}",
        "Era um dia comum, até que descobri isto: {subject}",
      ],
      news: [
        "Novidade",
        "Temos uma boa notícia para você: {subject}",
        "Chegou a hora de algo novo: {subject}",
      ],
    },
    audience: "Especialmente para {audience}.",
    again: "Não se esqueça. {sentence}",
    closings: [
      "Experimente hoje mesmo!",
      "Dê uma olhada agora mesmo.",
      "Conte também para os seus amigos.",
      "Não deixe para amanhã.",
    ],
  },
  es: {
    hooks: {
      question: [
        "Pregunta",
        "¿Buscas algo mejor? Aquí tienes la respuesta: {subject}",
        "¿Qué mejoraría tu día? Quizá esto: {subject}",
      ],
      problem: [
        "Problema y solución",
        "¿Ya no quieres conformarte? Hay algo mejor: {subject}",
        "A veces basta con una buena idea: {subject}",
      ],
      story: [
        "Pequeña historia",
        "La semana pasada me dieron un consejo que quiero compartir: {subject}",
        "Era un día cualquiera, hasta que descubrí esto: {subject}",
      ],
      news: [
        "Novedad",
        "Tenemos buenas noticias para ti: {subject}",
        "Ha llegado el momento de algo nuevo: {subject}",
      ],
    },
    audience: "Especialmente para {audience}.",
    again: "No lo olvides. {sentence}",
    closings: [
      "¡Compruébalo hoy mismo!",
      "Echa un vistazo ahora mismo.",
      "Cuéntaselo también a tus amigos.",
      "No lo dejes para mañana.",
    ],
  },
  fr: {
    hooks: {
      question: [
        "Question",
        "Vous cherchez mieux ? Voici la réponse : {subject}",
        "Qu'est-ce qui rendrait votre journée plus belle ? Peut-être ceci : {subject}",
      ],
      problem: [
        "Problème et solution",
        "Vous en avez assez des compromis ? Il y a mieux : {subject}",
        "Parfois, il suffit d'une bonne idée : {subject}",
      ],
      story: [
        "Petite histoire",
        "La semaine dernière, un ami m'a donné un conseil que je vous transmets : {subject}",
        "C'était un jour comme les autres. Et puis, j'ai découvert ceci : {subject}",
      ],
      news: [
        "Nouveauté",
        "Nous avons une bonne nouvelle pour vous : {subject}",
        "C'est le moment d'essayer autre chose : {subject}",
      ],
    },
    audience: "Spécialement pour {audience}.",
    again: "Ne l'oubliez pas. {sentence}",
    closings: [
      "Essayez dès aujourd'hui !",
      "Regardez de plus près.",
      "Parlez-en autour de vous.",
      "N'attendez pas demain.",
    ],
  },
  de: {
    hooks: {
      question: [
        "Frage",
        "Suchen Sie etwas Besseres? Hier ist die Antwort: {subject}",
        "Was würde Ihren Tag schöner machen? Vielleicht das: {subject}",
      ],
      problem: [
        "Problem und Lösung",
        "Keine Lust mehr auf Notlösungen? Es geht auch besser: {subject}",
        "Manchmal braucht es nur eine gute Idee: {subject}",
      ],
      story: [
        "Kleine Geschichte",
        "Letzte Woche gab mir ein Freund einen Tipp, den ich gern weitergebe: {subject}",
        "Es war ein ganz normaler Tag. Dann habe ich das hier entdeckt: {subject}",
      ],
      news: [
        "Neuigkeit",
        "Wir haben eine gute Nachricht für Sie: {subject}",
        "Jetzt ist der richtige Moment für etwas Neues: {subject}",
      ],
    },
    audience: "Gemacht für {audience}.",
    again: "Nicht vergessen: {sentence}",
    closings: [
      "Überzeugen Sie sich noch heute!",
      "Schauen Sie jetzt genauer hin.",
      "Erzählen Sie es gern weiter.",
      "Warten Sie nicht bis morgen.",
    ],
  },
  ja: {
    hooks: {
      question: [
        "しつもん",
        "もっといいものをさがしていませんか？こたえは、{subject}",
        "まいにちをもっとたのしくするには？たとえば、{subject}",
      ],
      problem: [
        "なやみとこたえ",
        "がまんはもうおわり。これからは、{subject}",
        "そのなやみ、こたえはひとつ。それは、{subject}",
      ],
      story: [
        "ちいさなはなし",
        "せんしゅう、ともだちがおしえてくれました。それが、{subject}",
        "いつものいちにちがかわりました。きっかけは、{subject}",
      ],
      news: ["おしらせ", "いいおしらせです。ついにとうじょう、{subject}", "いまこそ、{subject}"],
    },
    audience: "{audience}のみなさんへ。",
    again: "わすれないでください。{sentence}",
    closings: [
      "きょう、ためしてみてください！",
      "いますぐ、チェックしてください。",
      "ともだちにもおしえてあげてください。",
      "はじめるなら、きょうから。",
    ],
  },
  ko: {
    hooks: {
      question: [
        "질문",
        "혹시 이런 것을 찾고 계셨나요? 바로, {subject}",
        "하루를 더 즐겁게 해 줄 것은 무엇일까요? 바로, {subject}",
      ],
      problem: [
        "문제와 해결",
        "이제 그만 참으세요. 더 좋은 방법이 있습니다. 바로, {subject}",
        "어떤 고민에는 좋은 답 하나면 충분합니다. 바로, {subject}",
      ],
      story: [
        "작은 이야기",
        "지난주에 친구가 추천해 준 것이 있어요. 바로, {subject}",
        "평범한 어느 날, 새로운 이야기가 시작되었습니다. 주인공은 {subject}",
      ],
      news: [
        "새 소식",
        "좋은 소식입니다. 드디어 만나는 {subject}",
        "이제 새로운 것을 만날 때입니다. 바로, {subject}",
      ],
    },
    audience: "{audience} 여러분을 위해 준비했습니다.",
    again: "기억하세요. {sentence}",
    closings: [
      "오늘 바로 경험해 보세요!",
      "지금 자세히 살펴보세요.",
      "친구에게도 알려 주세요.",
      "내일로 미루지 마세요.",
    ],
  },
};
