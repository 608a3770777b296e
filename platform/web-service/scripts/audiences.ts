/*
 * Suggests audiences for a brief by looking for the words of known topics in it. The language of
 * the brief picks the wording of the groups, while the search itself covers all three languages at
 * once. General groups follow those of the topics, so a brief that fits no topic still gets an
 * answer.
 */
import { languageOf } from "./language.ts";

/** Languages of the application. */
type Told = "en" | "zh" | "pt";

interface Topic {
  /** Words that a brief about it holds. */
  words: RegExp;
  /** Who may care, in the same order for each language. */
  groups: Record<Told, string[]>;
}

/**
 * The order counts: groups of earlier topics come first, and the limit cuts off the later ones.
 * The words in Latin letters are bound only at their start, so "clean" finds "cleaning" and "limp"
 * finds "limpeza". The Chinese words stand outside that group, because \b knows only Latin word
 * characters and would miss them inside a Chinese sentence. A new expression should do without the
 * g flag, with which test would remember its place between briefs.
 */
const topics: Topic[] = [
  {
    words: /\b(kitchen|cook|home|clean|furniture|cozinha|casa|limp|móve)|厨房|家居|清洁|家具/iu,
    groups: {
      en: ["home cooks", "young families"],
      zh: ["爱下厨的人", "年轻家庭"],
      pt: ["quem gosta de cozinhar", "famílias jovens"],
    },
  },
  {
    words:
      /\b(skin|beauty|make-?up|fashion|dress|shoe|jewel|pele|beleza|moda|roupa|sapato|joia)|护肤|美妆|时尚|服装|首饰|鞋/iu,
    groups: {
      en: ["fashion fans", "people who take care of their skin"],
      zh: ["时尚爱好者", "注重护肤的人"],
      pt: ["fãs de moda", "quem cuida da pele"],
    },
  },
  {
    words:
      /\b(phone|app|software|battery|charg|camera|smart|celular|bateria|câmera|aplicativo)|手机|应用|软件|电池|充电|相机|智能/iu,
    groups: {
      en: ["commuters", "fans of new technology"],
      zh: ["通勤族", "科技爱好者"],
      pt: ["quem anda de transporte público", "fãs de tecnologia"],
    },
  },
  {
    words:
      /\b(sport|fitness|run|bike|hik|outdoor|mountain|esport|corrida|bicicleta|trilha|montanha)|运动|健身|跑步|骑行|徒步|户外|山/iu,
    groups: {
      en: ["people who love sport", "hikers"],
      zh: ["运动爱好者", "徒步爱好者"],
      pt: ["quem ama esporte", "quem faz trilhas"],
    },
  },
  {
    words:
      /\b(food|coffee|tea|drink|snack|restaurant|comida|café|chá|bebida|lanche)|美食|咖啡|茶|饮料|零食|餐厅/iu,
    groups: {
      en: ["people who enjoy good food", "coffee drinkers"],
      zh: ["美食爱好者", "爱喝咖啡的人"],
      pt: ["quem gosta de comer bem", "quem toma café"],
    },
  },
  {
    words: /\b(child|kid|baby|toy|school|criança|bebê|brinquedo|escola)|孩子|儿童|宝宝|玩具|学校/iu,
    groups: {
      en: ["parents of small children", "grandparents"],
      zh: ["幼儿家长", "爷爷奶奶"],
      pt: ["pais de crianças pequenas", "avós"],
    },
  },
  {
    words: /\b(dog|cat|pet|cachorro|gato|animal)|宠物|猫|狗/iu,
    groups: { en: ["pet owners"], zh: ["养宠物的人"], pt: ["quem tem animais"] },
  },
  {
    words:
      /\b(travel|trip|tour|hotel|beach|lake|city|holiday|viage|passeio|praia|lago|cidade|férias)|旅行|旅游|酒店|海滩|湖|城市|假期/iu,
    groups: {
      en: ["weekend travellers", "couples"],
      zh: ["周末出游的人", "情侣"],
      pt: ["quem viaja no fim de semana", "casais"],
    },
  },
  {
    words: /\b(course|learn|textbook|language|curso|aprend|livro|idioma)|课程|学习|书籍|语言/iu,
    groups: {
      en: ["students", "people who like to learn"],
      zh: ["学生", "爱学习的人"],
      pt: ["estudantes", "quem gosta de aprender"],
    },
  },
  {
    words:
      /\b(office|business|work|team|compan|escritório|empresa|trabalh|equipe)|办公|企业|工作|团队|公司/iu,
    groups: {
      en: ["office workers", "small businesses"],
      zh: ["上班族", "小企业"],
      pt: ["quem trabalha em escritório", "pequenas empresas"],
    },
  },
];
/**
 * Comes after the fitting topics and fills what room they leave.
 */
const everybody: Topic["groups"] = {
  en: ["young adults", "people with little time", "people who watch the price"],
  zh: ["年轻人", "时间不多的人", "注重性价比的人"],
  pt: ["jovens adultos", "quem tem pouco tempo", "quem fica de olho no preço"],
};
/**
 * One topic with two groups leaves room for all three general ones, which makes five. Two such
 * topics leave room for two of them, and three topics for none.
 */
const MOST_GROUPS = 6;

/** Who may care for what a brief is about, in its language where that is one of the application's. */
export function recommendAudiences(brief: string): string[] {
  const written = languageOf(brief);
  // Any other language gets the English groups.
  const language = written === "zh" || written === "pt" ? written : "en";
  // Keeps the order of topics, not that of the words in the brief. A brief about a camera for dogs
  // gets commuters and fans of new technology, then pet owners, then the three general groups.
  const fitting = topics.filter(({ words }) => words.test(brief)).map(({ groups }) => groups);
  return [...fitting, everybody].flatMap((groups) => groups[language]).slice(0, MOST_GROUPS);
}
