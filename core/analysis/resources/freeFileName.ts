/** The path, or one like it that isn't taken yet. Names that only differ in case are the same file on many computers. */
export function freeFileName(path: string, taken: Set<string>): string {
  const [, name = path, extension = ''] = /^(.*?)(\.[^./\\]*)?$/s.exec(path) ?? [];
  let free = path;
  for (let number = 2; taken.has(free.toLowerCase()); number++) free = `${name}${number}${extension}`;
  taken.add(free.toLowerCase());
  return free;
}

/** Matches URLs such as `https://...`, `data:...` and `blob:...`, but not drive letters. */
export const isAddress = (file: string): boolean => /^[a-z][a-z\d+.-]+:/i.test(file);
