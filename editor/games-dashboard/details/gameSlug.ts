/** The name of a game in its URL on the games website. */

/** Letters that no Latin one looks like: a text without any of them isn't taken for Cyrillic. */
const cyrillicOnly = /[БГДЖЗИЙЛПФЦЧШЩЫЭЮЯбвгджзийклмнптфцчшщыэюя]/;

const latinLetters: Record<string, string> = {
  ...{ а: 'a', б: 'b', в: 'v', г: 'g', д: 'd', е: 'e', ё: 'e', ж: 'zh', з: 'z', и: 'i', й: 'y', к: 'k' },
  ...{ л: 'l', м: 'm', н: 'n', о: 'o', п: 'p', р: 'r', с: 's', т: 't', у: 'u', ф: 'f', х: 'h', ц: 'c' },
  ...{ ч: 'ch', ш: 'sh', щ: 'sch', ъ: '', ы: 'y', ь: '', э: 'e', ю: 'yu', я: 'ya' },
};

const longest = 30;
const shortest = 6;

export function cleanUpGameSlug(text: string): string {
  const latin = cyrillicOnly.test(text)
    ? [...text].map((letter) => latinLetters[letter.toLowerCase()] ?? letter).join('')
    : text;
  return latin
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[^a-zA-Z0-9]/g, '-')
    .toLowerCase()
    .slice(0, longest)
    .padEnd(shortest, '-');
}
