/** Finds in the page what lessons point at. */
import type { Project } from '@core/library';
import { getItemsInside } from '@editor/project/folders';
import { findRendered } from '@ui/pointing/findRendered';
import { isTextInputBase } from '@ui/window/pageElements';
import { getListRow, getTutorialElementSelector, type ListRow } from './model/elementReferences';
import type { InAppTutorialProjectData } from './model/InAppTutorial';
import type { TutorialTarget } from './TutorialPlayer';

/** The names of all rows, in their order, of a list that only has the elements of some. */
function getRowNames({ attribute }: ListRow, project: Project, sceneName: string | undefined): string[] {
  // Scene rows need no scene name; the other kinds of rows are objects.
  if (attribute === 'data-scene')
    return getItemsInside(project.getLayoutsRootFolder().children).map((scene) => scene.getName());
  // Global objects come before those of the scene. If no scene has the name, only the global ones
  // are listed.
  const scene = project.layouts.find((layout) => layout.getName() === sceneName);
  return [project, scene].flatMap((owner) =>
    owner
      ? getItemsInside(owner.getObjects().getRootFolder().children).map((object) => object.getName())
      : [],
  );
}

/**
 * One pixel of difference is tolerated, so that rounded heights don't count as scrollable.
 */
const isScrollable = (element: Element): boolean => element.scrollHeight > element.clientHeight + 1;

/** Where the row of a rendered list is, if it has one. */
function findHiddenRow(
  row: ListRow,
  pages: readonly Document[],
  project: Project,
  sceneName: string | undefined,
): TutorialTarget | null {
  // The list itself has to be rendered, and the name has to be in the project; otherwise there is
  // nothing to point at.
  const list = findRendered(row.list, pages);
  const names = list ? getRowNames(row, project, sceneName) : [];
  const index = names.indexOf(row.name);
  if (!list || index < 0) return null;
  // A search can hide the row.
  if (![...list.querySelectorAll('*')].some(isScrollable)) return { element: list };
  // The first rendered row tells how far the list is scrolled. If it is the sixth name (index 5),
  // a row with index 2 is above. A row that comes after it is below, as the caller has already
  // looked for it among the rendered ones.
  const firstShown = list.querySelector(`[${row.attribute}]`)?.getAttribute(row.attribute);
  return { element: list, rowIs: index < names.indexOf(firstShown ?? '') ? 'above' : 'below' };
}

export function findTutorialTarget(
  reference: string,
  data: InAppTutorialProjectData,
  editor: { pages: readonly Document[]; project: Project | null; sceneName: string | undefined },
): TutorialTarget | null {
  const { pages, project, sceneName } = editor;
  // The element itself is preferred. Only when it isn't rendered does a reference to a list row
  // fall back to the list, with the direction to scroll in.
  const element = findRendered(getTutorialElementSelector(reference, data), pages);
  if (element) return { element };
  const row = getListRow(reference, data);
  return row && project && findHiddenRow(row, pages, project, sceneName);
}

/** A field is highlighted with its frame. */
export function getHighlightedElement(element: Element): Element {
  if (element.matches('textarea')) {
    const block = element.parentElement?.closest('div');
    if (block && isTextInputBase(block)) return block;
  }
  // A search bar is replaced by its container; without one, the element itself is used.
  return (element.matches('[data-search-bar]') && element.closest('[data-search-bar-container]')) || element;
}

export function readElementValue(element: Element): string | boolean {
  // The value of a checkbox doesn't change when it is ticked, so its checked state is read
  // instead.
  if (element.matches('input[type="checkbox"]')) return (element as HTMLInputElement).checked;
  return 'value' in element ? String(element.value) : (element.textContent ?? '');
}
