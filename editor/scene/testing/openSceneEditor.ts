import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { endSaves, rememberStorage } from '@editor/app-desktop/testing/shareProgram';

export interface InstanceRecord {
  name: string;
  x: number;
  y: number;
  [property: string]: unknown;
}

/** Opens the first level of a starter game in the built program, with other instances and at a zoom of 1. */
export async function openSceneEditor(instances: InstanceRecord[], sceneFields?: object) {
  const folder = mkdtempSync(join(tmpdir(), 'scene-editor-'));
  cpSync('app/www/templates/cloud-hopper', join(folder, 'game'), { recursive: true });
  const file = join(folder, 'game', 'cloud-hopper.json');
  const readProject = () => JSON.parse(readFileSync(file, 'utf8'));
  const starter = readFileSync(file, 'utf8');
  const writeProject = (instances: InstanceRecord[], sceneFields: object = {}) => {
    const project = JSON.parse(starter);
    Object.assign(project.layouts[0], { instances, editorSettings: { zoomFactor: 1 } }, sceneFields);
    writeFileSync(file, JSON.stringify(project));
  };
  writeProject(instances, sceneFields);

  const desktop = await openDesktopEditor(folder, file);
  const { page } = desktop;
  await page.setViewportSize({ width: 1400, height: 850 });
  const canvas = '#instances-editor-canvas canvas';
  await page.waitForSelector(canvas);
  return {
    page,
    /** Where a point of the scene is in the window, as long as the view hasn't moved. */
    async locate(x: number, y: number): Promise<[number, number]> {
      const box = (await page.locator('#instances-editor-canvas').boundingBox())!;
      return [box.x + Math.round(box.width) / 2 + x - 640, box.y + Math.round(box.height) / 2 + y - 360];
    },
    readSavedProject: readProject,
    readSavedScene: (): { instances: InstanceRecord[]; editorSettings: { zoomFactor: number } } =>
      readProject().layouts[0],
    async rememberStart() {
      const loadAgain = await rememberStorage(desktop);
      return async (...next: Parameters<typeof writeProject>) => {
        await endSaves(page);
        writeProject(...next);
        rmSync(`${file}.autosave`, { force: true });
        await loadAgain();
        await page.waitForSelector(canvas);
      };
    },
    async close() {
      await desktop.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
