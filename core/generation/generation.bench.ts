import { bench } from 'vitest';
import { DiagnosticReport } from '../project/DiagnosticReport';
import { ProjectHelper } from '../project/ProjectHelper';
import { manyEvents } from '../testing/manyEvents';
import { generateSceneCode } from './generateSceneCode';

ProjectHelper.initializePlatforms();
const project = ProjectHelper.createNewVNRTProject();
const scene = project.insertNewLayout('Scene', 0);
scene.objects.insertNewObject(project, 'Sprite', 'Player', 0);
for (let index = 0; index < 200; index++)
  scene.objects.insertNewObject(project, 'Sprite', `Enemy${index}`, 0).variables.insertNew('Speed', 0);
scene.variables.insertNew('Lives', 0);
scene.events.load(manyEvents(10_000));

bench('generate the code of 10,000 events', () => {
  generateSceneCode(project, scene, new DiagnosticReport());
});
