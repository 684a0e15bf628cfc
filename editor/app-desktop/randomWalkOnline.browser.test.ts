/** The random walk through the screens of services that fail, are slow or dead, with and without an account. */
import { createHash } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { Refusal } from '../../services/handlers';
import type { Fault } from '../../services/server';
import { connectToWindow } from './testing/connectAgent';
import { openRichProjectOnline } from './testing/openOnline';
import { getSeeds, RandomWalk } from './testing/RandomWalk';
import { shareProgram } from './testing/shareProgram';
import { makeVisit, openPalette } from './testing/visitEditors';
import { historyVisit, panelVisit, serviceDialogVisits, serviceVisits } from './testing/visitServices';

const faults: Fault[] = [
  new Refusal(500),
  new Refusal(403),
  new Refusal(404),
  'nonsense',
  'connection ends',
  'answer is lost',
];
/** How the services are, in turn. */
const troubles = [
  { failsOneIn: 6, delayMs: 0, faults },
  { failsOneIn: 6, delayMs: 1500, faults },
  { failsOneIn: 1, delayMs: 0, faults: ['connection ends'] as Fault[] },
];

function makeTrouble(seed: number): (path: string) => Promise<Fault | undefined> {
  const { failsOneIn, delayMs, faults } = troubles[Math.floor(seed / 2) % troubles.length]!;
  let count = 0;
  return async (path) => {
    const [chance = 0, kind = 0, slowness = 0] = createHash('md5')
      .update(`${seed} ${path} ${count++}`)
      .digest();
    await setTimeout((delayMs * slowness) / 255);
    return chance % failsOneIn === 0 ? faults[kind % faults.length] : undefined;
  };
}

/** The editor also logs what services refuse, and goes on. */
const isFault = (problem: string): boolean =>
  /^Uncaught|^A raw text|caught by Boundary|(Type|Reference|Range)Error(?!: Failed to fetch)/.test(problem);

/** What is written for programmers. */
const rawText =
  /.{0,60}(\[object |\bundefined\b|\bNaN\b|TypeError|ReferenceError|Failed to fetch|Unexpected token|WebApiError|FirebaseError|Invalid response|AbortError|TimeoutError|It works!|\bauth\/).{0,60}/;

const findRawText = async (page: Page): Promise<string[]> => {
  const lines = (await page.innerText('body')).split(/\n+/);
  const index = lines.findIndex((line) => rawText.test(line));
  if (index < 0) return [];
  const [found] = rawText.exec(lines[index]!)!;
  return [`A raw text: ${found}, in:\n${lines.slice(Math.max(0, index - 4), index + 3).join('\n')}`];
};

const openSignedOut = shareProgram(() => openRichProjectOnline({ hasPlatform: false }));
const openSignedIn = shareProgram(async () => {
  const opened = await openRichProjectOnline({ hasPlatform: true });
  await opened.logIn();
  // The walk may open the copy in the cloud.
  await makeVisit(opened.page, historyVisit);
  await opened.page.click('#version-history-drawer-close');
  return opened;
});

// Those with an even number aren't logged in.
test.each(getSeeds(1))('walk %i breaks nothing, whatever services answer', async (seed) => {
  const open = seed % 2 === 1 ? openSignedIn : openSignedOut;
  const { services, platform, page, problems, getPages, readSaved } = await open();
  const agent = await connectToWindow(page);
  const screens = [...serviceVisits, ...serviceDialogVisits, panelVisit];
  const walk = new RandomWalk(seed, page, agent, getPages, readSaved, screens);
  const getProblems = () => problems.filter(isFault);

  const chooseFault = makeTrouble(seed);
  services.disturb(chooseFault);
  platform?.disturb(async (path) => {
    // The program can't be used without the platform.
    if (path === '/health') return undefined;
    const fault = await chooseFault(path);
    return fault === 'nonsense' || fault === 'connection ends' ? fault : fault && new Refusal(503);
  });
  for (let step = 0; step < 50 && getProblems().length === 0; step++) {
    await walk.step();
    problems.push(...(await findRawText(page)));
  }
  services.workAgain();
  platform?.workAgain();
  expect(getProblems(), walk.log.join('\n')).toEqual([]);

  // Nothing waits forever, but for a payment, and what has failed can be tried again.
  if (await page.getByRole('button', { name: 'Open the payment page again' }).count())
    await walk.closeDialogs();
  const retry = page.getByRole('button', { name: /^(Retry|Try again)$/ });
  const spinners = page.locator('[role=progressbar]:not([aria-valuenow])').filter({ visible: true });
  const countUnfinished = async () => {
    for (const button of await retry.all()) await button.dispatchEvent('click');
    return (await retry.count()) + (await spinners.count());
  };
  await expect.poll(countUnfinished, { message: walk.log.join('\n') }).toBe(0);
  await openPalette(page, () => walk.closeDialogs());
  const { isError, message } = await agent.tryCall('save_project');
  // The walk may have opened another project: one that its service didn't give, that has no place of its own, or that the
  // agent doesn't know.
  if (isError)
    expect(message, walk.log.join('\n')).toMatch(
      /^No project is opened|The user was asked how to save it|^Nothing was done: the project opened/,
    );
});
