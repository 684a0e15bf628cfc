import { expect, onTestFinished, test, vi } from 'vitest';
import { openClickedLink, openOutsideInstead, openOutsideLink } from './outsideLinks';
import { createTestProcess } from './testing/RecordingShell';

test('only web and mail addresses reach the system', async () => {
  const main = createTestProcess();
  const allowed = ['https://example.com/a?b#c', 'HTTP://example.com', 'mailto:me@example.com'];
  const refused = ['file:///bin/sh', 'smb://host/share', 'javascript:alert(1)', 'calculator:', '/bin/sh', ''];
  for (const url of [...allowed, ...refused]) openOutsideLink(main, url);
  expect(main.shell.calls).toEqual(allowed.map((url) => `openExternal ${url}`));
  expect(main.logged).toHaveLength(refused.length);

  main.shell.calls.length = 0;
  const clicks = [...allowed, ...refused].map((url) => openClickedLink(main, url));
  const outcomes = await Promise.allSettled(clicks);
  expect(main.shell.calls).toEqual(allowed.map((url) => `openExternal ${url}`));
  expect(outcomes.filter(({ status }) => status === 'rejected')).toHaveLength(refused.length);
});

test('the log names an address without what may be secret in it', () => {
  const main = createTestProcess();
  for (const url of ['https://example.com/a?token=secret', 'other://host/b#secret'])
    openOutsideInstead(main, url);
  const log = JSON.stringify(main.logged);
  expect(log).toContain('https://example.com/a');
  expect(log).toContain('other://host/b');
  expect(log).not.toContain('secret');
});

test('a page that keeps asking gets a few links, and more only after a pause', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const main = createTestProcess();
  const openAfter = (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds);
    openOutsideLink(main, 'https://example.com');
  };
  for (let count = 0; count < 100; count++) openAfter(500);
  expect(main.shell.calls).toHaveLength(5);
  openAfter(10_000);
  expect(main.shell.calls).toHaveLength(6);
});
