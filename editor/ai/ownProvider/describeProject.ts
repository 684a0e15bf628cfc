/*
 * Sums up the open project in a few lines of text for a chat model, with one limit on the names in
 * each list and another on the length of the whole.
 */
import type { ObjectsContainer, Project } from '@core/library';
import { toShortLine } from '@foundation/text/truncateText';

/** In characters. The model reads the rest with tools. */
const longestDescription = 4000;
const mostNames = 30;

/**
 * Of 32 names, the first 30 are written, then "and 2 more". An empty list reads "none".
 */
const listSome = (texts: readonly string[]): string =>
  texts.length > mostNames
    ? `${texts.slice(0, mostNames).join(', ')} and ${texts.length - mostNames} more`
    : texts.join(', ') || 'none';

const listObjects = ({ objects }: ObjectsContainer): string =>
  listSome(objects.map((object) => `${object.getName()} (${object.getType()})`));

/** What a model should know of a project before it looks for itself. */
export function describeProject(project: Project): string {
  const { layouts, externalLayouts, externalEvents, extensions } = project;
  const size = `${project.getGameResolutionWidth()}x${project.getGameResolutionHeight()}`;
  // If the project names no first scene, the first one in its list stands in.
  const lines = [
    `Game "${toShortLine(project.getName())}", ${size}. First scene: ${project.getFirstLayout() || layouts[0]?.name}.`,
    `Global objects: ${listObjects(project.objects)}.`,
    ...layouts.map(
      (scene) =>
        `Scene "${scene.name}": ${scene.getInitialInstances().getInstancesCount()} instances, ${scene.getEvents().getEventsCount()} events. Objects: ${listObjects(scene.objects)}.`,
    ),
    `External layouts: ${listSome(externalLayouts.map(({ name }) => name))}.`,
    `External events: ${listSome(externalEvents.map(({ name }) => name))}.`,
    `Extensions: ${listSome(extensions.map(({ name }) => name))}.`,
  ];
  const text = lines.join('\n');
  // The end is lost first, so extensions go before scenes. The notice is added after the cut, so a
  // cut text is a little longer than the limit.
  return text.length > longestDescription
    ? `${text.slice(0, longestDescription)}… (cut: read the rest with \`read_game_project_json\`)`
    : text;
}
