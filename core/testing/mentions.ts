import type { Project } from '../project/Project';
import type { Json } from '../serialization/json';

/** Everything in the project, except the editors' view state, and identifiers that variables may get. */
export const contentOf = (project: Project, leftOut: readonly string[] = []): string =>
  JSON.stringify(project.save(), (key, value) =>
    ['editorSettings', 'persistentUuid', ...leftOut].includes(key) ? undefined : value,
  );

/** Every whole-word occurrence of a name: each string, prefixed with its key in the file. */
export function findMentions(name: string, content: string): string[] {
  const word = new RegExp(`(\\b|Property)${name}\\b`);
  const found = new Set<string>();
  const visit = (value: Json, key: string) => {
    if (word.test(key)) found.add(`${key}:`);
    if (typeof value === 'string' && word.test(value)) found.add(`${key}: ${value}`);
    if (Array.isArray(value)) for (const item of value) visit(item, key);
    else if (typeof value === 'object' && value !== null)
      for (const [name, member] of Object.entries(value)) visit(member, name);
  };
  visit(JSON.parse(content), '');
  return [...found].sort();
}
