/*
 * Times the project manager on one project of 10,000 scenes, built once when the module loads and
 * shared by the benchmarks. Row making and search leave it as it is, while the move reorders it on
 * each run.
 */
import { createCoreLibrary } from '@core/initialize';
import { moveNodes } from '@editor/project/folders';
import { synchronizeSceneOrder } from '@editor/project/items/ProjectItemNode';
import { flattenTree } from '@ui/tree/internal/flattenTree';
import { bench, describe } from 'vitest';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import { makeWorkbench } from '../providers/makeWorkbench';
import { makeProjectTreeItems } from './makeProjectTreeItems';
import { ProjectTree } from './ProjectTree';

// The next line already needs this global, so it can't move further down.
globalThis.vn = createCoreLibrary();
const project = new vn.Project();
for (let number = 0; number < 10_000; number++) project.insertNewLayout(`Scene ${number}`, number);
const { frame } = makeTestFrame([]);
const tree = new ProjectTree(project, frame, makeWorkbench(frame), {
  reveal() {},
  drawAttentionTo() {},
  select() {},
  openGameDashboard() {},
});
const items = makeProjectTreeItems(tree);

describe('The project manager with 10,000 scenes', () => {
  bench('makes all rows', () => {
    makeProjectTreeItems(tree);
  });
  bench('finds some of them', () => {
    // Ignoring case, 111 names contain the search text: Scene 77, 770 to 779 and 7700 to 7799.
    flattenTree({
      items,
      getItemId: ({ content }) => content.getId(),
      getItemName: ({ content }) => content.getName(),
      getItemChildren: ({ children }) => children,
      searchText: 'scene 77',
      openIds: new Set(),
      idsOpenedInSearch: new Set(),
      forceAllOpened: false,
    });
  });
  bench('moves the first one to the end', () => {
    const folder = project.getLayoutsRootFolder();
    // Position 10,000 is past the last index, 9,999. Each run takes whichever scene is first by
    // then, so the work stays the same.
    moveNodes([folder.getChildAt(0)], { folder, position: 10_000 });
    synchronizeSceneOrder(project);
  });
});
