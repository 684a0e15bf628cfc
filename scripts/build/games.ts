/** The starter templates as games that users can play before they change them. */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { exportGame, templates } from '../content/exportGame';

for (const slug of readdirSync(templates))
  if (existsSync(join(templates, slug, `${slug}.json`))) exportGame(slug);
