/** Fails when a source file breaks the import rules. */
import { readdirSync, readFileSync } from 'node:fs';
import { findImportProblems } from './importRules.mjs';

// Tests, their helpers and the widget gallery aren't shipped: they may import anything.
const notShipped = /\/(testing|gallery)\/|\.(test|bench|d)\.tsx?$/;

const problems = readdirSync('.', { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !/^(\..*|node_modules|dist|coverage)$/.test(entry.name))
  .map((entry) => entry.name)
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((name) => `${folder}/${name}`.replaceAll('\\', '/')),
  )
  .filter((file) => /\.tsx?$/.test(file) && !notShipped.test(file))
  .flatMap((file) => findImportProblems(file, readFileSync(file, 'utf8')));

if (problems.length > 0) {
  console.error(problems.join('\n'));
  process.exit(1);
}
console.log('All imports keep to the architecture.');
