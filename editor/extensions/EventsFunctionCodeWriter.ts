import { slugify } from '@foundation/files/slugify';
import { generateUniqueName } from '@foundation/generateUniqueName';

/** Writes the generated code of extensions where previews and exports find it. */
export interface EventsFunctionCodeWriter {
  /** The file of that code: the same one for as long as the page lives. */
  getIncludeFileFor(codeNameOrNamespace: string): string;
  writeFunctionCode(codeName: string, code: string): Promise<void>;
  writeBehaviorCode(codeNamespace: string, code: string): Promise<void>;
  writeObjectCode(codeNamespace: string, code: string): Promise<void>;
}

export type MakeEventsFunctionCodeWriter = (hooks: {
  /** Called before each file is written. */
  onWriteFile(file: { includeFile: string; content: string }): void;
}) => EventsFunctionCodeWriter;

/** Returns a function that gives each code name a file name of its own: distinct names can have the same slug. */
export function makeCodeFileNames(): (codeName: string) => string {
  const slugs = new Map<string, string>();
  const takenSlugs = new Set<string>();
  return (codeName) => {
    let slug = slugs.get(codeName);
    if (slug === undefined) {
      slug = generateUniqueName(slugify(codeName), (candidate) => takenSlugs.has(candidate));
      takenSlugs.add(slug);
      slugs.set(codeName, slug);
    }
    return `${slug}.js`;
  };
}
