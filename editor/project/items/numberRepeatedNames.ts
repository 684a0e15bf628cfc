import type { Project } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';

interface Named {
  getName(): string;
  setName(name: string): unknown;
}

function numberRepeated(items: readonly Named[]): void {
  const names = new Set(items.map((item) => item.getName()));
  if (names.size === items.length) return;
  const seen = new Set<string>();
  for (const item of items) {
    if (seen.has(item.getName())) item.setName(generateUniqueName(item.getName(), (name) => names.has(name)));
    names.add(item.getName());
    seen.add(item.getName());
  }
}

/**
 * Two versions of a project that were merged by version control can each have brought an item of the same name. All that edits
 * them finds them by name: the second would be out of reach, and whoever deletes it would delete the first.
 */
export function numberRepeatedNames(project: Project): void {
  const { layouts, externalLayouts, externalEvents, extensions, tests } = project;
  for (const items of [layouts, externalLayouts, externalEvents, extensions, tests.tests])
    numberRepeated(items);
  for (const owner of [project, ...layouts]) numberRepeated(owner.getObjects().objects);
}
