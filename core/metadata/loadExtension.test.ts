/*
 * Feeds small in-memory modules to `loadExtension` and checks both the returned result and what
 * the platform holds afterwards. One test follows a module that passes its checks, while a table
 * covers modules that fail at different steps. `load` makes a new platform for each call, so that
 * no case sees the extension of another.
 */
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { loadExtension } from './loadExtension';

const vn = createCoreLibrary();
const translate = (text: string) => text;
const createExtension = () =>
  new vn.PlatformExtension().setExtensionInformation('Weather', 'Weather', 'Rain and snow.', '', 'MIT');

const load = (module: Parameters<typeof loadExtension>[3]) => {
  const platform = new vn.Platform();
  return { platform, result: loadExtension(translate, vn, platform, module) };
};

test('an extension that passes its checks is in the platform, and the module loses access to its copy', () => {
  // Keeps hold of the module's own object, because `loadExtension` only returns a result.
  const made: InstanceType<typeof vn.PlatformExtension>[] = [];
  const { platform, result } = load({
    createExtension: () => {
      const extension = createExtension();
      extension.addAction('Rain', 'Rain', 'Let it rain.', 'Let it rain', '', 'rain.svg');
      made.push(extension);
      return extension;
    },
    runExtensionSanityTests: () => ['', '', ''],
  });
  expect(result).toEqual({ error: false, message: '✅ Successfully loaded the extension.' });
  expect(vn.MetadataProvider.getActionMetadata(platform, 'Weather::Rain').getFullName()).toBe('Rain');
  // The action was still found one line earlier, so the platform's metadata must not depend on
  // this deleted object.
  expect(() => made[0]?.getName()).toThrow(vn.UseAfterFreeError);
});

const failing = () => {
  throw new TypeError('It snows.');
};

// Each row holds a module, a part of the expected message and, where there are any, further fields
// of the result.
test.each<[Parameters<typeof loadExtension>[3], string, object?]>([
  [{}, 'Extension module found, but no createExtension method is exported'],
  [{ createExtension: () => undefined }, 'createExtension did not return any extension.'],
  [{ createExtension }, 'Missing runExtensionSanityTests in the extension module exports'],
  [
    { createExtension, runExtensionSanityTests: () => ['', 'The rain is dry.', ''] },
    'One or more tests are failing for the extension (see rawError)',
    { rawError: ['', 'The rain is dry.', ''] },
  ],
  [
    { createExtension, runExtensionSanityTests: failing },
    '🚨 Exception caught while running runExtensionSanityTests.',
    { dangerous: true, rawError: expect.any(TypeError) },
  ],
])('a module that fails is left out: %#', (module, message, more = {}) => {
  const { platform, result } = load(module);
  expect(result).toMatchObject({ error: true, message: expect.stringContaining(message), ...more });
  // A result without the field gives false here, so a row that doesn't list `dangerous` also
  // checks that it isn't set.
  expect(result.dangerous ?? false).toBe('dangerous' in more);
  expect(platform.getAllPlatformExtensions().size()).toBe(0);
});
