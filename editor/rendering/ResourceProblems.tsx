/*
 * Lists the resources used by the scene's and the global objects that failed to load, and shows
 * the first three in a warning that can be dismissed. A finished load or an edit of objects or
 * resources renders it again. Dismissing remembers all current texts, so the warning returns only
 * when a new text turns up.
 */
import type { ObjectsContainer, Project } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { useRevision } from '@foundation/hooks/useRevision';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { memo, useEffect, useState } from 'react';
import { CanvasResourcesLoader } from './CanvasResourcesLoader';

const shownProblems = 3;

interface ResourceProblemsProps {
  project: Project;
  objects: ObjectsContainer;
  globalObjects: ObjectsContainer | null;
}

function findProblems({ project, objects, globalObjects }: ResourceProblemsProps): string[] {
  // Keyed by resource, so a file that three objects share gives one line, under the first object
  // found.
  const problems = new Map<string, string>();
  for (const object of [...objects.objects, ...(globalObjects?.objects ?? [])])
    object.getConfiguration().renameResources((_kind, name) => {
      const problem = !problems.has(name) && CanvasResourcesLoader.getLoadingProblem(project, name);
      if (problem) problems.set(name, `${object.getName()}: ${problem}`);
      // The unchanged name makes this rename a mere visit.
      return name;
    });
  return [...problems.values()];
}

/** Lies over the top of a canvas, and says why objects are drawn as placeholders. */
export const ResourceProblems = memo(function ResourceProblems(props: ResourceProblemsProps) {
  const [, update] = useRevision();
  useEffect(() => CanvasResourcesLoader.subscribeToLoads(update), [update]);
  useEditRevision(['objects', 'resources']);
  const [dismissed, setDismissed] = useState<readonly string[]>([]);

  const problems = findProblems(props);
  // Also true for an empty list.
  if (problems.every((problem) => dismissed.includes(problem))) return null;
  // Five problems give 2 here; two give -1, which hides the line about more files.
  const count = problems.length - shownProblems;
  return (
    <div style={{ position: 'absolute', top: 8, left: 8, right: 8, maxWidth: 640, margin: '0 auto' }}>
      <NoticeMessage kind="warning" hideButtonSize="small" onHide={() => setDismissed(problems)}>
        <span style={{ whiteSpace: 'pre-line', overflowWrap: 'anywhere' }}>
          {problems.slice(0, shownProblems).join('\n')}
          {count > 0 &&
            `\n${t('{count, plural, one {And # more file.} other {And # more files.}}', { count })}`}
        </span>
      </NoticeMessage>
    </div>
  );
});
