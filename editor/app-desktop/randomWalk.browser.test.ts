import { vn } from '@runtime/testing/loadExtensions';
import { expect, onTestFinished, test } from 'vitest';
import { connectToWindow } from './testing/connectAgent';
import { openRichProject } from './testing/openRichProject';
import { RandomWalk } from './testing/RandomWalk';

/** To search for new faults: `KELVARO_WALKS=100-199 npm test -- randomWalk`. */
const [first = 1, last = first] = (process.env['KELVARO_WALKS'] ?? '1-3').split('-').map(Number);
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

test.each(seeds)(
  'walk %i breaks nothing, and what is saved reopens the same',
  { timeout: 600_000 },
  async (seed) => {
    const { page, problems, getPages, readSaved, close } = await openRichProject();
    onTestFinished(close);
    const agent = await connectToWindow(page);
    const getPopOuts = () => getPages().filter((each) => each !== page && each.url().includes('about:blank'));
    const walk = new RandomWalk(seed, page, agent, getPopOuts);
    for (let step = 0; step < 150 && problems.length === 0; step++) await walk.step();
    expect(problems, walk.log.slice(-15).join('\n')).toEqual([]);

    await walk.closeDialogs();
    await agent.call('save_project');
    const saved = readSaved();
    const reopened = vn.ProjectHelper.createNewVNRTProject();
    reopened.load(saved);
    expect(JSON.parse(JSON.stringify(reopened.save()))).toEqual(saved);
  },
);
