/*
 * Lets a seeded random walk use the editor with a rich project, then checks that the project
 * survives saving and loading. Each round compares what was saved with what the core library makes
 * of it, and with what the editor saves again after a reload. The walk's log is the message of
 * most checks, so a failure shows the steps that led to it.
 */
import { vn } from '@runtime/testing/loadExtensions';
import { expect, test } from 'vitest';
import { connectToWindow } from './testing/connectAgent';
import { openRichProject, withoutEditorSettings } from './testing/openRichProject';
import { getSeeds, RandomWalk } from './testing/RandomWalk';
import { shareProgram } from './testing/shareProgram';
import { openPalette, runPaletteCommand } from './testing/visitEditors';

const open = shareProgram(openRichProject);

test.each(getSeeds(3))('walk %i breaks nothing, and what is saved reopens the same', async (seed) => {
  const { page, problems, getPages, readSaved } = await open();
  const agent = await connectToWindow(page);
  const walk = new RandomWalk(seed, page, agent, getPages, readSaved);
  const closeDialogs = () => walk.closeDialogs();
  const expectNoProblems = () => expect(problems, walk.log.join('\n')).toEqual([]);

  for (const _round of [1, 2]) {
    // Stops at the first problem, so that the log ends near its cause.
    for (let step = 0; step < 100 && problems.length === 0; step++) await walk.step();
    expectNoProblems();
    await openPalette(page, closeDialogs);
    await agent.call('save_project');
    const saved = readSaved();
    const reopened = vn.ProjectHelper.createNewVNRTProject();
    reopened.load(saved);
    expect(JSON.parse(JSON.stringify(reopened.save())), walk.log.join('\n')).toEqual(saved);

    // This scene is never saved. Once it is gone from the project, the reload has really happened,
    // and the next save writes what was read from disk.
    const unsavedScene = 'Lost by reloading';
    await agent.call('create_scene', { scene_name: unsavedScene });
    await openPalette(page, closeDialogs);
    await runPaletteCommand('Reload project')(page);
    await expect
      .poll(async () => {
        const { result } = await agent.tryCall('read_game_project_json', { path: 'scenes[*].sceneName' });
        return result;
      })
      .not.toContain(unsavedScene);
    await agent.call('save_project');
    // Only the editor's settings may differ after the reload.
    expect(withoutEditorSettings(readSaved()), walk.log.join('\n')).toEqual(withoutEditorSettings(saved));
    expectNoProblems();
  }
});
