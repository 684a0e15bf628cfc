import { expect, test } from 'vitest';
import { openOutsideLink } from './outsideLinks';
import { createTestProcess } from './testing/RecordingShell';

test('only web and mail addresses reach the system', () => {
  const main = createTestProcess();
  const allowed = ['https://example.com/a?b#c', 'HTTP://example.com', 'mailto:me@example.com'];
  const refused = ['file:///bin/sh', 'smb://host/share', 'javascript:alert(1)', 'calculator:', '/bin/sh', ''];
  for (const url of [...allowed, ...refused]) openOutsideLink(main, url);
  expect(main.shell.calls).toEqual(allowed.map((url) => `openExternal ${url}`));
  expect(main.logged).toHaveLength(refused.length);
});
