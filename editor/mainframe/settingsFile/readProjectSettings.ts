import { optionalRequire } from '@foundation/optionalRequire';
import { type ProjectSettings, projectSettingsFileName } from '../state/ProjectSettings';

/** Reads the settings beside a project's file. Never rejects: null when there are none, or they can't be read. */
export async function readProjectSettings(projectFile: string): Promise<ProjectSettings | null> {
  const fs = optionalRequire('fs')?.promises;
  const path = optionalRequire('path');
  if (!fs || !path) return null;
  const getSibling = (name: string) => path.join(path.dirname(projectFile), name);
  const settingsFile = getSibling(projectSettingsFileName);
  if (!(await fs.exists(settingsFile).catch(() => false))) return null;
  try {
    // Most projects have no such file, and never load the YAML parser.
    const { parseProjectSettings } = await import('./parseProjectSettings');
    return await parseProjectSettings(await fs.readText(settingsFile), () =>
      fs.readText(getSibling('package.json')),
    );
  } catch (error) {
    console.error(
      `[ProjectSettingsReader] Error reading ${projectSettingsFileName}: ${(error as Error).message}`,
    );
    return null;
  }
}
