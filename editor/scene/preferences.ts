import { isWebGL2Supported } from '@foundation/browser/isWebGL2Supported';
import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';

const section = 'scene-editor';

export const scenePreferences = definePreferences({
  showBasicProfilingCounters: preference(false, {
    section,
    id: 'show-basic-profiling-counters',
    label: msg('Display profiling information in scene editor'),
  }),
  use3DEditor: preference(
    isWebGL2Supported,
    {
      section,
      id: 'use-3d-editor',
      label: msg('Show objects in 3D in the scene editor'),
      isDisabled: () => !isWebGL2Supported(),
    },
    // The computer may no longer support it.
    (stored) => (typeof stored === 'boolean' ? stored && isWebGL2Supported() : undefined),
  ),
});
