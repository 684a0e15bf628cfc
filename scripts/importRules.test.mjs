/*
 * Feeds one-line sources under invented paths to findImportProblems, which only looks at the
 * strings: none of these files has to exist. The first table holds imports that must be refused,
 * with a part of the reason, and the second holds near misses that must pass. A change of the
 * layers or rules in importRules.mjs may need other folders in these rows.
 */
import { expect, it } from 'vitest';
import { findImportProblems } from './importRules.mjs';

// Rows with an empty source are refused for the file's own place, before any import is read.
// '../../services/b' from editor/services leads to the services folder at the root, not to its
// own.
it.each([
  [
    'editor/home/a.ts',
    "import { b } from '@editor/mainframe/b';",
    /editor\/home comes before editor\/mainframe/,
  ],
  ['editor/ui/a.ts', "import type { B } from '../project/b';", /editor\/ui comes before editor\/project/],
  [
    'editor/storage/a.ts',
    "await import('@editor/resources/b');",
    /editor\/storage comes before editor\/resources/,
  ],
  ['editor/scene/a.ts', "export { b } from '@ui/tree/internal/b';", /internal to editor\/ui\/tree/],
  [
    'Runtime/Extensions/Weapons/internal/a.ts',
    "import type { B } from '../../Physics3DBehavior/internal/b';",
    /internal to Runtime\/Extensions\/Physics3DBehavior/,
  ],
  ['editor/scene/a.ts', "import { join } from 'node:path';", /without Node\.js/],
  ['editor/scene/a.ts', "import fs from 'fs';", /without Node\.js/],
  ['editor/scene/a.ts', "import { Project } from '@core/library';", /must not import @core\/library/],
  ['editor/unlisted/a.ts', '', /editor\/unlisted has no place/],
  [
    'editor/editor-functions/model/a.ts',
    "import { b } from '../tools/b';",
    /editor-functions\/model comes before editor\/editor-functions\/tools/,
  ],
  ['unlisted/a.ts', '', /unlisted has no place/],
  [
    'editor/scene/a.ts',
    "import { b } from '@editor/unlisted/b';",
    /editor\/unlisted, which editor\/scene imports, has no place/,
  ],
  ['editor/scene/a.ts', "import '../main';", /editor\/scene comes before editor\/main/],
  ['editor/services/a.ts', "import { b } from '../../services/b';", /must not import/],
  ['core/model/a.ts', "import { b } from 'react';", /no packages/],
  ['core/model/a.ts', "import { b } from '../events/b';", /core\/model comes before core\/events/],
])('refuses in %s: %s', (file, source, message) => {
  // Exactly one problem may come back, so a second reason for the same import would fail, too.
  expect(findImportProblems(file, source)).toEqual([expect.stringMatching(message)]);
});

// The type import from core/model to core/events passes only as a type: the table above refuses
// the same path as a value. '../internal/b' from Weapons is Runtime/Extensions/internal/b, whose
// owner, Runtime/Extensions/, contains the importing file.
it.each([
  ['editor/resources/a.ts', "import { b } from '@editor/storage/files/b';"],
  ['editor/ui/fields/a.ts', "import { b } from '../themes/internal/b';"],
  ['editor/scene/a.ts', "import type { Project } from '@core/library';"],
  ['core/model/a.ts', "import type { B } from '../events/b';"],
  ['Runtime/Extensions/Weapons/a.ts', "import { b } from '../internal/b';"],
  ['Runtime/Extensions/Weapons/editor/a.ts', "import { b } from '../internal/b';"],
  ['app/a.ts', "import { join } from 'node:path';"],
  ['services/user.ts', "import type { User } from '@editor/services/user';"],
])('allows in %s: %s', (file, source) => {
  expect(findImportProblems(file, source)).toEqual([]);
});
