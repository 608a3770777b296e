/** What an account removes from its films until it has a list of its own. */
export const usualFillerWords = ["um", "uh", "uhm", "er", "erm", "hmm", "you know", "I mean"];
