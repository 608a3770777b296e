/*
 * Holds the words and views of the sample films as plain data. sampleFiles turns each entry into a
 * file of the stock, and writeSpokenFilm speaks the texts and draws the views when such a file is
 * made. An entry therefore has to fit what those two expect of ids, views and sentences.
 */
import type { SpokenScene } from "./spoken-film.ts";

/** A film that users may try the long-to-short wizard with. */
interface LongFilm {
  /**
   * Becomes part of the file's name, so "tent" gives "samples/tent.mp4". It has to be unique,
   * since a later film with the same id would replace the earlier one in the map of sample files.
   */
  id: string;
  /** By the language of the page. */
  titles: Record<string, string>;
  /** The scene that the wizard chooses with it. */
  sceneId: string;
  /**
   * In the order of the film. A view has to be the id of a landscape in views, or writing the film
   * fails.
   */
  scenes: SpokenScene[];
}

/**
 * The titles are translated, but the texts stay English, because they are spoken with the English
 * voice. Each text is cut after a full stop, question mark or exclamation mark that a space
 * follows, and a pause comes after each piece. The winter scene of the tent has four sentences and
 * so becomes four sounds. A new text needs that same punctuation to get its pauses.
 */
export const longFilms: LongFilm[] = [
  {
    id: "tent",
    titles: {
      en: "A tent for every season",
      zh: "四季帐篷",
      "pt-BR": "Uma barraca para o ano todo",
    },
    sceneId: "1",
    scenes: [
      {
        view: "mountains-morning",
        text: "Hello and welcome to our morning show. Today we look at a small tent that goes with you everywhere. It weighs less than a bottle of water, and it stands in two minutes.",
      },
      {
        view: "forest-day",
        text: "Everybody knows the problem. Most tents are heavy, and they are hard to carry through the forest. After one hour your back hurts, and you want to go home.",
      },
      {
        view: "meadow-day",
        text: "So we changed the material. The fabric is light and strong, and the colour does not fade in the sun. Two people can sleep inside, and there is room for their bags.",
      },
      {
        view: "winter-evening",
        text: "What about the rain and the snow? We left the tent outside for a whole winter. In spring the inside was still dry. That was the best moment of our test.",
      },
      {
        view: "lake-evening",
        text: "Today the tent costs ninety dollars. With the lamp and the blanket you pay one hundred dollars. This price is only for the people who are with us now.",
      },
      {
        view: "mountains-night",
        text: "Remember three things. The tent is light, it is quick, and it stays dry. Thank you for watching, and see you under the stars.",
      },
    ],
  },
  {
    id: "journey",
    titles: { en: "Three days by the sea", zh: "海边三日", "pt-BR": "Três dias à beira-mar" },
    sceneId: "4",
    scenes: [
      {
        view: "city-morning",
        text: "Our journey began in the city, early in the morning. We had one small bag and no plan at all. My sister said that this was a mistake.",
      },
      {
        view: "countryside-day",
        text: "The train was slow, and nobody was in a hurry. An old man told us a funny story about his boat. We laughed until the last station.",
      },
      {
        view: "harbour-day",
        text: "In the harbour we found a room above a bakery. The smell of fresh bread woke us up every day. Breakfast was the best part of the journey.",
      },
      {
        view: "beach-evening",
        text: "On the second evening we walked along the beach. The water was warm, and the sky was red. Nobody said a word for a long time.",
      },
      {
        view: "sea-night",
        text: "Then the storm came. The lights went out, and we sat in the kitchen with a candle. The baker taught us an old song, and we still sing it at home.",
      },
      {
        view: "lake-morning",
        text: "What did we learn? You need less than you think. Take a good friend, take the slow train, and stay one day longer.",
      },
    ],
  },
];
