/*
 * Prepares a temporary game for tests that drive the debugger in the desktop editor. It copies a
 * template, adds tests and scene content to the project file, and then opens that file. The caller
 * has to call close, which also deletes the copy.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';

interface Additions {
  /** Sources by name. */
  tests?: Record<string, string>;
  /** For the first scene. */
  events?: object[];
  objects?: object[];
  instances?: object[];
  variables?: object[];
}

export const codeEvent = (code: string) => ({
  type: 'BuiltinCommonInstructions::JsCode',
  inlineCode: code.split('\n'),
});

export const groupEvent = (name: string, ...events: object[]) => ({
  type: 'BuiltinCommonInstructions::Group',
  name,
  events,
});

/** Opens a copy of a starter template in the desktop app. */
export async function openDebuggedProject(template: string, { tests = {}, ...ofScene }: Additions) {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-debugger-'));
  const projectFile = join(home, 'game', `${template}.json`);
  cpSync(join('app/www/templates', template), join(home, 'game'), { recursive: true });
  const project = JSON.parse(readFileSync(projectFile, 'utf8'));
  // Replaces the template's own tests, even when none are given.
  project.tests = Object.entries(tests).map(([name, source]) => ({ name, source }));
  // The remaining names in Additions are those of the scene's lists, which must exist in the
  // template. Items are appended after the template's own.
  for (const [list, items] of Object.entries(ofScene)) project.layouts[0][list].push(...items);
  writeFileSync(projectFile, JSON.stringify(project));

  const editor = await openDesktopEditor(home, projectFile);
  const { page } = editor;
  // Hands over to the test once a preview can be started.
  await page.waitForSelector('#toolbar-preview-button:enabled');
  return {
    ...editor,
    /** Runs a command of the palette, and chooses its option. */
    runCommand: (command: string, option?: string) => runPaletteCommand(command, option)(page),
    async close(): Promise<void> {
      // The editor closes first, as it may still be using files in the directory.
      await editor.close();
      rmSync(home, { recursive: true, force: true, maxRetries: 10 });
    },
  };
}

export type DebuggedProject = Awaited<ReturnType<typeof openDebuggedProject>>;
