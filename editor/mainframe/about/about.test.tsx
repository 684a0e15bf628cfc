// @vitest-environment happy-dom
import { ProductConfig } from '@foundation/ProductConfig';
import { getAppVersion } from '@foundation/version';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LanguageDialog } from '../preferences/LanguageDialog';
import { AboutDialog } from './AboutDialog';
import { WhatsNewDialog } from './WhatsNewDialog';

beforeEach(() => {
  // The tabs of AboutDialog depend on the release service having an address. No server is needed
  // there, since the tests that load releases stub fetch.
  ProductConfig.servicesUrl = 'http://127.0.0.1:8787';
});
afterEach(() => {
  // ProductConfig is one object shared by the tests, so a value left in it would carry over to the
  // next one.
  ProductConfig.servicesUrl = '';
  ProductConfig.communityUrls.releases = '';
  vi.unstubAllGlobals();
});

// The first answer has the running version with a breaking change in other letter case. The second
// has an entry without a name, which must not appear, and one without a description, which gets
// the substitute text. The third is an object instead of a list and has to lead to the error view.
test.each([
  [[{ name: getAppVersion(), description: 'A BREAKING change.' }], /has a breaking change/],
  [[{ description: 'Nameless' }, { name: '0.0.1' }], /will be available soon/],
  [{ name: '0.0.1' }, /Unable to load the information/],
])('the release notes for %j', async (body, text) => {
  vi.stubGlobal('fetch', async () => Response.json(body));
  const { user } = renderWidget(<AboutDialog updateStatus={null} onClose={() => {}} />);
  await user.click(screen.getByRole('tab', { name: "What's new?" }));
  await screen.findByText(text);
  expect(screen.queryByText('Nameless')).toBeNull();
});

test('the list of all releases is only offered when the build has its address', async () => {
  vi.stubGlobal('fetch', async () => Response.json([]));
  const countButtons = () => screen.queryAllByText('See all the release notes').length;
  const { unmount } = renderWidget(<WhatsNewDialog onClose={() => {}} />);
  expect(countButtons()).toBe(0);
  // The first dialog has to go, or its buttons could be counted together with those of the second.
  unmount();
  ProductConfig.communityUrls.releases = 'https://releases.example';
  renderWidget(<WhatsNewDialog onClose={() => {}} />);
  // One button stands beside the introduction at once; the other follows below the notes after the
  // stubbed request has resolved, hence the polling.
  await expect.poll(countButtons).toBe(2);
});

test('languages without any translation come last, and are disabled', () => {
  renderWidget(<LanguageDialog onClose={() => {}} />);
  const options = screen.getAllByRole<HTMLOptionElement>('option');
  expect(options.slice(0, 2).map(({ text }) => text)).toEqual(['English (default)', 'العربية (Arabic)']);
  expect(options.at(-1)).toMatchObject({ text: 'Oʻzbekcha (Uzbek - 0% translated)', disabled: true });
});
