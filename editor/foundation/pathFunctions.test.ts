import { win32 } from 'node:path';
import * as pathe from 'pathe';
import { expect, it } from 'vitest';
import { makePathFunctions } from './pathFunctions';

const windows = makePathFunctions('win32', 'C:\\Kelvaro');
const folder = '//server/users/ann/game';

it.each([
  ['resolve', folder],
  ['resolve', '\\\\server\\users\\ann\\game', '..\\b.png'],
  ['resolve', folder, '//Server/Users/ann/b.png'],
  ['resolve', folder, '/b.png'],
  ['resolve', folder, 'D:/b.png'],
  ['join', folder, 'assets', '/a.png'],
  ['join', '//server/users', '/'],
  ['normalize', '\\\\server\\users\\ann\\..\\bob'],
  ['dirname', folder],
  ['dirname', '//server/users/game.json'],
  ['dirname', '//server/users'],
  ['relative', folder, '//SERVER/users/ann/b.png'],
  ['relative', folder, 'D:/b.png'],
  ['relative', 'C:/games', `${folder}/a.png`],
] as const)('%s(%s, %s) does with network folders what Windows does', (name, ...paths) => {
  const call = (functions: typeof win32 | typeof windows) =>
    (functions[name] as (...paths: string[]) => string)(...paths)
      .replaceAll('\\', '/')
      .replace(/\/$/, '')
      .toLowerCase();
  expect(call(windows)).toBe(call(win32));
});

it.each([
  '//evil/share/a.png',
  '\\\\evil\\share\\a.png',
  '../../../../../evil/share/a.png',
  '../../../../..//evil/share/a.png',
  '//?/UNC/evil/share/a.png',
  '\\\\.\\UNC\\evil\\share\\a.png',
])('a project that names "%s" leads to no other server', (file) => {
  for (const [project, root] of [
    [folder, '\\\\server\\users\\'],
    ['//server/users', '\\\\server\\users\\'],
    ['C:/games', 'C:\\'],
    ['/', 'C:\\'],
    ['.', 'C:\\'],
  ] as const)
    for (const path of [windows.resolve(project, file), windows.join(project, file)])
      expect(win32.parse(win32.resolve('C:\\', path)).root).toBe(root);
});

it.each(['win32', 'linux'])('local paths on %s are as ever', (platform) => {
  const paths = makePathFunctions(platform, '/work');
  for (const path of [
    'C:\\games\\a.json',
    'C:/games/',
    'C:',
    '/games',
    '/games/../a.json',
    'a.json',
    '/',
    '',
    '.',
  ]) {
    expect(paths.resolve(path, 'b', '//c')).toBe(pathe.resolve('/work', path, 'b', '//c'));
    expect(paths.normalize(path)).toBe(pathe.normalize(path));
    expect(paths.dirname(path)).toBe(pathe.dirname(path));
    for (const other of ['b.png', '../b.png', '/b.png', 'C:/games/b.png', './b', '']) {
      expect(paths.resolve(path, other)).toBe(pathe.resolve('/work', path, other));
      expect(paths.join(path, other)).toBe(pathe.join(path, other));
      expect(paths.relative(path, other)).toBe(pathe.relative(path, other));
    }
  }
});
