import { accessibilityRules, findAccessibilityProblems } from '@foundation/testing/findAccessibilityProblems';
import { type EditorSite, openEditorSite } from '@foundation/testing/openEditorPage';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { PreviewBox } from '../../creatorPanel/PanelPage';
import { makeInfo, openPanelPage } from './testing/openPanelPage';

let site: EditorSite;
beforeAll(async () => {
  site = await openEditorSite();
});
afterAll(() => site.close());

const host = 'models.example.com';
const connection = { provider: 'api' as const, service: 'custom', host, models: ['large', 'small'] };
const account = { ...connection, model: 'small' };
const layout = {
  ...{ scene: 'Level', world: true, sky: null, width: 720, height: 286 },
  items: [{ name: 'Hero', x: 300, y: 100, w: 100, h: 100, index: 2 }],
};
const game = { title: 'Frog', rules: { mode: 'collect', lives: 3, goal: 12 }, sprites: [] };

/** A reply that the test gives when it has seen enough. */
function makeReply() {
  let give: (reply: unknown) => void = () => {};
  const reply = new Promise<unknown>((resolve) => {
    give = resolve;
  });
  return { reply, give };
}

test('a provider is connected, and its key goes only where the user was told', async () => {
  const replies: unknown[] = [{ error: 'Access denied.' }, { cancelled: true }, connection];
  const { page, calls, tell } = await openPanelPage(site, {
    info: makeInfo,
    connect: () => replies.shift(),
    activate: () => account,
    back: () => ({}),
  });
  const [key, load] = [page.locator('#key'), page.locator('#load')];
  await page.keyboard.press('Shift+Tab');
  await page.getByRole('button', { name: 'Use an API key' }).press('Enter');
  await page.locator('#service').selectOption('custom');
  await key.fill('secret');
  for (const url of ['http://a.example', 'https://me@a.example', 'https://a.example/v1?key=1', 'a']) {
    await page.locator('#endpoint').fill(url);
    expect([url, await load.isDisabled(), await key.inputValue()]).toEqual([url, true, '']);
  }
  await page.locator('#endpoint').fill(`https://${host}/v1`);
  await page.getByText(`Your key goes to ${host}.`).waitFor();
  await key.fill(' secret ');
  await key.press('Enter');
  await page.getByRole('alert').getByText('Access denied.').waitFor();
  await key.press('Enter');
  await load.press('Enter');
  await page.locator('#model').selectOption('small');
  expect(await key.inputValue()).toBe('');
  await page.getByRole('button', { name: 'Continue to chat' }).click();
  await page.getByRole('button', { name: 'small' }).click();
  await page.keyboard.press('Escape');
  await page.getByText('What would you like to build?').waitFor();
  const choice = { provider: 'api', service: 'custom', endpoint: `https://${host}/v1`, key: 'secret' };
  expect(calls.slice(1, 5)).toEqual([
    ...Array(3).fill(['connect', choice]),
    ['activate', { model: 'small', stream: false, remember: false }],
  ]);
  await tell({ canReopen: true });
});

test('a sentence becomes a sketch, then a game that plays', async () => {
  const design = makeReply();
  const project = { project: 'Frog', layout, editable: true, currentVersion: true };
  const { page, calls, tell } = await openPanelPage(site, {
    info: () => makeInfo({ account }),
    design: () => design.reply,
    create: () => ({ saved: 'Frog' }),
    sync: () => makeInfo({ account, ...project }),
  });
  await page.keyboard.type('a frog');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('collects gems');
  await page.keyboard.press('Enter');
  await page.locator('#wait').waitFor();
  await tell({ message: 'Designing…', draft: { mode: 'collect', items: [[300, 250]] } });
  await page.getByText('Designing…').waitFor();
  await page.locator('#mini').waitFor();
  expect(await page.locator('#play').isDisabled()).toBe(true);
  design.give({ answer: 'Use the arrow keys.', ...game });
  await page.getByText('Saved a new project file. Frog').waitFor();
  await expect.poll(() => calls.at(-1)).toEqual(['play']);
  expect(calls).toContainEqual(['design', { idea: 'a frog\ncollects gems', online: true }]);
  expect(await page.locator('#game').textContent()).toBe('Frog');
  await tell({ running: true });
  await page.locator('#runtime').waitFor();
  await page.locator('#layout').click();
  await page.locator('#mini').waitFor();
  expect(calls.at(-1)).toEqual(['stop']);
});

test('a game takes the keyboard only from somebody who has pressed Preview, and is still there', async () => {
  const given: unknown[] = [];
  const { page, tell } = await openPanelPage(site, {
    info: () => makeInfo({ account, layout, project: 'Frog' }),
    design: () => ({ error: 'Choose a provider to sign in again.', reconnect: true }),
    bounds: ({ hasFocus }: PreviewBox) => void given.push(hasFocus),
  });
  await page.locator('#play').click();
  await tell({ running: true });
  await expect.poll(() => given).toContain(true);

  await page.locator('#layout').click();
  // The user goes on in the editor while the game starts.
  await page.evaluate(() => {
    document.hasFocus = () => false;
  });
  await page.locator('#play').focus();
  given.length = 0;
  await tell({ running: true });
  await expect.poll(() => given.length).toBeGreaterThan(0);
  expect(given).not.toContain(true);

  // The panel itself waits for them, too.
  await page.locator('#idea').fill('a frog');
  await page.locator('#idea').press('Enter');
  await page.locator('#issue').waitFor();
  const focused = page.locator('#providers button:focus');
  expect(await focused.count()).toBe(0);
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  expect(await focused.count()).toBe(1);
});

test('nothing that was typed is lost, and drafts wait for the user', async () => {
  const replies: unknown[] = [
    { error: 'No game was in the answer.' },
    { cancelled: true },
    { error: 'Choose a provider to sign in again.', reconnect: true },
    { answer: 'Close the project first.', keepsIdea: true },
    { answer: 'Here it is.', ...game },
  ];
  const { page, calls } = await openPanelPage(site, {
    info: () => makeInfo({ account, hasDraft: replies.length === 0 }),
    design: () => replies.shift(),
    discard: () => ({}),
    back: () => ({}),
  });
  const idea = page.locator('#idea');
  await page.locator('#mode').click();
  await idea.fill('a frog');
  for (const place of ['#error', '#thread', '#issue', '.reply', '#review']) {
    await idea.press('Enter');
    await expect.poll(() => calls.at(-1)).toEqual(['info']);
    await page.locator(place).waitFor();
    if (place === '#issue') await page.getByRole('button', { name: 'Return to chat' }).click();
    expect(await idea.inputValue()).toBe(place === '#review' ? '' : 'a frog');
  }
  await page.getByText('Frog · collect · 3 lives · 12 points').waitFor();
  expect(await page.locator('.message').allTextContents()).toEqual([
    'a frog',
    'Close the project first.',
    'a frog',
    'Here it is.',
  ]);
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.getByText('Draft discarded.').waitFor();
  expect(calls.map(([action]) => action)).not.toContain('create');
});

test('the open project is changed on the map and in the library, until another one is opened', async () => {
  const project = { project: 'Frog', layout, editable: true, targets: ['Gem', 'Gem'] };
  const history = [{ user: 'Hello', reply: 'Hi' }];
  // The host is busy later, and the user goes on.
  const infos = [makeInfo({ account, ...project, history, hasDraft: true })];
  const { page, calls } = await openPanelPage(site, {
    info: () => infos.shift() ?? new Promise(() => {}),
    review: () => ({ error: 'There is no matching instance of Bat.' }),
    sync: () => makeInfo({ account, ...project, project: 'Bee', conversation: 1 }),
    adjust: () => ({ notes: ['move Hero'], sprites: [] }),
    search: () => ({ results: [{ name: 'Ruby', src: 'data:,' }] }),
    pick: () => ({ notes: ['move Hero', 'Gem'], sprites: [] }),
  });
  await page.getByText('Hi', { exact: true }).waitFor();
  await page.getByText('no longer fit the project. There is no matching instance of Bat.').waitFor();
  await page.locator('#mode').click();
  const { x, y, width } = (await page.locator('#mini').boundingBox())!;
  const scale = width / 720;
  await page.mouse.move(x + 350 * scale, y + 143 * scale);
  await page.mouse.down();
  await page.mouse.up();
  await page.mouse.down();
  await page.mouse.move(x + 450 * scale, y + 143 * scale, { steps: 3 });
  await page.mouse.up();
  await page.getByRole('button', { name: 'Open edited copy' }).waitFor();
  const [, move] = calls.find(([action]) => action === 'adjust')!;
  expect(move).toMatchObject({ op: 'move', object: 'Hero', index: 2, y: 100, scene: 'Level' });
  expect((move as { x: number }).x).toBeGreaterThan(380);
  await page.locator('#light').selectOption('Sunset');
  await expect
    .poll(() => calls)
    .toContainEqual(['adjust', { op: 'lighting', scene: 'Level', look: 'Sunset' }]);

  await page.getByRole('button', { name: 'Find assets' }).click();
  await page.keyboard.type('ruby');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Ruby' }).click();
  await expect.poll(() => calls).toContainEqual(['pick', { index: 0, target: 'Gem' }]);

  await expect.poll(() => calls.at(-1)).toEqual(['info']);
  await page.evaluate(() => ['blur', 'focus'].map((type) => dispatchEvent(new Event(type))));
  await page.getByText('Bee').waitFor();
  expect(await page.locator('.message, #review:visible').count()).toBe(0);
});

test.each([
  ['Vacuum', 326],
  ['Moon dust', 465],
  ['Classic Light', 326],
])('every screen can be read in %s, %i pixels wide', async (theme, width) => {
  const picture = { name: 'Ruby', src: 'data:,' };
  const design = makeReply();
  const project = 'A game with quite a long name, as users give them';
  const { page } = await openPanelPage(
    site,
    {
      info: () => makeInfo({ layout, project, hasDraft: true, canUndo: true, canRedo: true }, theme),
      connect: () => connection,
      activate: () => account,
      design: () => design.reply,
      search: () => ({ results: [picture] }),
    },
    { width, height: 560 },
  );
  const check = async (screen: string) => {
    await page.locator(screen).waitFor();
    expect(await findAccessibilityProblems(page, 'body', { rules: accessibilityRules })).toEqual([]);
    const size = await page.evaluate(() => {
      const { scrollWidth, scrollHeight } = document.documentElement;
      return [scrollWidth, scrollHeight];
    });
    expect([screen, ...size]).toEqual([screen, width, 560]);
  };
  await check('#providers');
  await page.getByRole('button', { name: 'Use an API key' }).click();
  await check('#api');
  await page.locator('#key').fill('secret');
  await page.locator('#load').click();
  await check('#use');
  await page.getByRole('button', { name: 'Continue to chat' }).click();
  await page.locator('#mode').click();
  await page.locator('#idea').pressSequentially('/');
  await check('#commands');
  await page.keyboard.press('Enter');
  await check('#wait');
  design.give({ answer: 'Hello', ...game, sprites: Array(9).fill(picture) });
  await check('#review');
  await page.getByRole('button', { name: 'Find assets' }).click();
  await page.keyboard.type('ruby');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Ruby' }).waitFor();
  await check('#library');
});
