import { expect, it, vi } from 'vitest';
import { getDefaultProjectsFolder, getNewProjectPath } from './projectsFolder';

const disk = vi.hoisted(() => ({ documentsFolder: '/home/ada/Documents', taken: [] as string[] }));
vi.mock('@foundation/optionalRequire', async () => {
  const path = await import('pathe');
  const fs = { exists: (file: string) => disk.taken.includes(file) };
  const modules: Record<string, unknown> = { path, fs, info: { ...disk, homeFolder: '/home/ada' } };
  return { optionalRequire: (name: string) => modules[name] };
});

it('gives new projects a folder that does not exist yet', () => {
  expect(getDefaultProjectsFolder()).toBe('/home/ada/Documents/Kelvaro projects');
  expect(getNewProjectPath(null)).toBe('/home/ada/Documents/Kelvaro projects/My project');
  disk.taken.push('/games/My project', '/games/My project2');
  expect(getNewProjectPath('/games')).toBe('/games/My project3');
});
