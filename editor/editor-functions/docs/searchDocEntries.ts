import { everydayInstructions, synonyms } from '@editor/instructions/catalogue/searchVocabulary';
import { type DocEntry, getDocumentedExtensions, listDocEntries } from './docEntries';

const stopWords = new Set(
  'a an and are be by do for from how i if in is it its of on or the to when with'.split(' '),
);

function toWords(text: string): Set<string> {
  const words = text.match(/\p{Lu}?\p{Ll}+|\p{Lu}+(?!\p{Ll})|\d+D?/gu) ?? [];
  const stem = (word: string) =>
    (Object.hasOwn(synonyms, word) ? synonyms[word]! : word).replace(/(?<=.{3})(ing|ed|es|e|(?<!s)s)$/, '');
  return new Set(
    words.flatMap((word) => (stopWords.has(word.toLowerCase()) ? [] : stem(word.toLowerCase()))),
  );
}

/** Extensions are replaced, not changed, when they are declared again. */
const wordsByMetadata = new WeakMap<object, { title: Set<string>; context: Set<string> }>();

function getWords({ metadata, owner }: DocEntry) {
  const words = wordsByMetadata.get(metadata) ?? {
    title: toWords(`${metadata.name.split('::').at(-1)} ${metadata.getFullName()}`),
    context: toWords(
      [
        metadata.getDescription(),
        owner.getFullName(),
        metadata.name,
        everydayInstructions[metadata.name],
      ].join(' '),
    ),
  };
  wordsByMetadata.set(metadata, words);
  return words;
}

/** The best matches first. A word counts more the rarer it is, and more in a name than in a description. */
export function searchDocEntries(
  query: string,
  filter: (entry: DocEntry) => boolean = () => true,
): DocEntry[] {
  const candidates = getDocumentedExtensions()
    .flatMap(listDocEntries)
    .filter(filter)
    .map((entry) => ({ entry, ...getWords(entry), score: 0 }));
  for (const word of toWords(query)) {
    const matches = candidates.filter(({ title, context }) => title.has(word) || context.has(word));
    const rarity = Math.log(1 + candidates.length / matches.length);
    for (const match of matches)
      match.score += rarity * (match.title.has(word) ? 1.5 + 1 / match.title.size : 1);
  }
  // What any game can use is more likely meant than the like of it in one type of object.
  const getRank = ({ entry: { metadata, owner, extension }, score }: (typeof candidates)[number]) =>
    (metadata.name === query.trim() ? 1000 : score) *
    (/^Builtin|Capability$/.test(extension.name) || metadata === owner ? 1.25 : 1);
  return candidates
    .filter(({ score }) => score > 0)
    .sort((one, other) => getRank(other) - getRank(one))
    .map(({ entry }) => entry);
}
