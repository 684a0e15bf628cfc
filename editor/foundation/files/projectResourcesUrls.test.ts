/*
 * Checks how names, project ids and tokens are derived from resource URLs. All of it depends on
 * the configured service address and on one stored token, which are set once for the file and
 * cleared at its end.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ProductConfig } from '../ProductConfig';
import {
  addResourceTokenToUrl,
  extractFilenameFromProjectResourceUrl,
  extractProjectIdFromProjectResourceUrl,
  forgetCloudProjectResourceTokens,
  isProjectResourcesUrl,
  setCloudProjectResourceToken,
} from './projectResourcesUrls';

const host = 'https://cloud.example/files/project-resources';
beforeAll(() => {
  ProductConfig.servicesUrl = 'https://cloud.example';
  // The blank shows that the token is encoded when it is added to a URL.
  setCloudProjectResourceToken('p1', 'a b');
});
afterAll(() => {
  ProductConfig.servicesUrl = '';
  forgetCloudProjectResourceTokens();
});

// The prefix up to the first hyphen is dropped only on the cloud host: "ab12-a-b.png" gives
// "a-b.png". A name that would contain slashes once decoded stays encoded.
it.each([
  [`${host}/p1/resources/ab12-my%20file.png?x=1`, 'my file.png', 'p1'],
  [`${host}/p1/resources/sub/ab12-a-b.png`, 'a-b.png', 'p1'],
  [`${host}/p1/resources/ab12-..%2F..%2Fx`, '..%2F..%2Fx', 'p1'],
  ['files/b%20c.png', 'b c.png', null],
  ['https://elsewhere.example/p1/resources/ab12-x.png', 'ab12-x.png', null],
])('%s holds the name %s and the project %s', (url, name, projectId) => {
  expect(extractFilenameFromProjectResourceUrl(url)).toBe(name);
  expect(extractProjectIdFromProjectResourceUrl(url)).toBe(projectId);
});

it.each([
  [`${host}/p1/resources/x.png`, '?vn_resource_token=a%20b'],
  [`${host}/p1/resources/x.png?a=1`, '&vn_resource_token=a%20b'],
  // Another project's files, and what only looks like the host.
  [`${host}/p2/resources/x.png`, ''],
  [`${host}/p1/../p2/resources/x.png`, ''],
  [`${host}.attacker.example/p1/resources/x.png`, ''],
  ['https://cloud.example.attacker.example/files/project-resources/p1/x.png', ''],
  ['x.png', ''],
])('%s gets the token of its own project only', (url, added) => {
  expect(addResourceTokenToUrl(url)).toBe(url + added);
});

it('sends credentials nowhere without the service', () => {
  // Has to come after the tests above, which need the address that is set only once.
  ProductConfig.servicesUrl = '';
  expect(isProjectResourcesUrl(`${host}/p1/resources/x.png`)).toBe(false);
});
