import { VectorString } from '../../binding/collections';
import { type EventsVisitor, walkExtension, walkSheets } from '../../events/walkEvents';
import { parseExpression } from '../../parser/parse';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';
import { walkSceneAndLinks } from './walkSceneAndLinks';

export class EventsIdentifiersFinder {
  /**
   * Returns the names that the conditions and actions of a scene or extension give to things of one kind, such as
   * timers. The kind is the extra information of `identifier` parameters.
   */
  static findAllIdentifiers({ place }: ProjectScopedContainers, kind: string): VectorString {
    const names = new Set<string>();
    const visitor: EventsVisitor = {
      parameter: (text, { type, extraInfo }) => {
        const root = type === 'identifier' && extraInfo === kind ? parseExpression(text).root : undefined;
        if (root?.kind === 'text' && root.value) names.add(root.value);
        return text;
      },
    };
    const { project, layout, extension } = place;
    if (layout) walkSceneAndLinks(project, layout, visitor);
    else if (extension) walkExtension(project, extension, visitor);
    else walkSheets(project, visitor);
    return new VectorString([...names].sort());
  }
}
