/*
 * Checks the end of the guide with two extensions built in memory, only one of which has helpers.
 * Without any helpers the section must be absent.
 */
import { PlatformExtension } from '@core/library';
import { expect, test } from 'vitest';
import { getGameplayHarnessGuide } from './harnessGuide';

test('the guide ends with the helpers of the extensions that have some', () => {
  const plain = new PlatformExtension().setExtensionInformation('Plain', 'Plain', '', '', '');
  const kit = new PlatformExtension()
    .setExtensionInformation('Kit', 'Car kit', '', '', '')
    .addGameplayTestIncludeFile('Helpers', '## Driving\n\n- `harness.drive()`\n');
  expect(getGameplayHarnessGuide([plain])).not.toContain('Helpers added by extensions');
  // All text after the section's heading is compared, so an entry for `Plain` would fail too.
  expect(getGameplayHarnessGuide([plain, kit]).split('## Helpers added by extensions\n\n')[1]).toBe(
    'Only in the projects using these extensions:\n\n### Car kit (`Kit`)\n\n### Driving\n\n- `harness.drive()`\n',
  );
});
