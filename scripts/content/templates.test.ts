import './loadExtensions';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ProjectHelper } from '@core/model/project/ProjectHelper';
import { expect, test } from 'vitest';
import { templates } from './exportGame';
import { findMistakes } from './findMistakes';

test.each(readdirSync(templates))('the editor finds nothing wrong in the template %s', (slug) => {
  const project = ProjectHelper.createNewVNRTProject();
  project.load(JSON.parse(readFileSync(join(templates, slug, `${slug}.json`), 'utf8')));
  expect(findMistakes(project)).toEqual([]);
  const files = project.resources.resources.map(({ file }) => file);
  expect(files.filter((file) => !existsSync(join(templates, slug, file)))).toEqual([]);
});
