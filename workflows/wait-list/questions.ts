import type { SourceText } from "#i18n";

/** The texts are also what is stored: each answer is kept under its question, in English. */
interface Question {
  question: SourceText;
  options: readonly SourceText[];
  /** Whether several options may be picked. */
  multi?: boolean;
}

/** Most options that may be picked. */
export const MOST_CHOICES = 3;

export const questions: readonly Question[] = [
  {
    question: "Your industry:",
    options: [
      "Full-time/part-time content creators (such as bloggers, UP hosts, etc.)",
      "Marketing/Advertising/public relations",
      "E-commerce/retail",
      "Education/Training",
      "Film/Television/Media",
      "Technology/Internet/Games",
      "Finance/Law/Consulting",
      "Freelancer",
      "Others",
    ],
  },
  {
    question: "What is your main purpose for creating videos?",
    multi: true,
    options: [
      "Share hobbies",
      "Knowledge/skills teaching",
      "Record personal life",
      "Personal brand/Influence building",
      "Work requirements",
      "Commercial monetization",
      "Others",
    ],
  },
  {
    question: "Which AI-powered editing functions interest you most?",
    multi: true,
    options: [
      "High-precision subtitle generation",
      "AI-generated video scripts",
      "AI voiceover (with voice cloning)",
      "Digital human (voice broadcasting, product demonstration)",
      "AI tools (Smart background removal, audio track separation, noise reduction, etc)",
      "Cloud collaboration & massive storage",
      "Chat to edit",
      "Others",
    ],
  },
  {
    question: "What’s the main pain points you face when editing videos?",
    multi: true,
    options: [
      "Need for rapid, bulk creation of marketing videos.",
      "Lack of creative inspiration, templates, or ideas.",
      "Difficulty in finding suitable assets (e.g., music, sound effects, stickers).",
      "The process of creating and styling subtitles is tedious.",
      "Lack of an effective way to manage media assets.",
      "Desire to use digital avatars instead of real people on camera.",
      "Having to frequently switch between different video editing tools.",
      "The current video editing tools are too expensive.",
    ],
  },
  {
    question: "How did you know Lumora?",
    options: [
      "Social media (e.g., X, TikTok, YouTube, etc.).",
      "Search engines (e.g., Google, Baidu, etc.).",
      "Online articles, blogs, or tech websites.",
      "Recommended by an influencer or content creator.",
      "From an AI model's response (e.g., ChatGPT, Gemini).",
      "On Product Hunt or in another online community/group.",
      "By direct invitation from the product team.",
    ],
  },
];
