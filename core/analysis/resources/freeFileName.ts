/** By path in lower case: the number with which the search for a free path like it goes on. */
export type TakenPaths = Map<string, number>;

/** The path, or one like it that isn't taken yet. Names that only differ in case are the same file on many computers. */
export function freeFileName(path: string, taken: TakenPaths): string {
  const [, name = path, extension = ''] = /^(.*?)(\.[^./\\]*)?$/s.exec(path) ?? [];
  let free = path;
  let number = taken.get(path.toLowerCase()) ?? 2;
  for (; taken.has(free.toLowerCase()); number++) free = `${name}${number}${extension}`;
  taken.set(free.toLowerCase(), 2);
  taken.set(path.toLowerCase(), number);
  return free;
}

/** Matches URLs such as `https://...`, `data:...` and `blob:...`, but not drive letters. */
export const isAddress = (file: string): boolean => /^[a-z][a-z\d+.-]+:/i.test(file);
