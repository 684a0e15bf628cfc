import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { Project } from '../project/Project';
import { ProjectHelper } from '../project/ProjectHelper';
import { manyEvents } from './manyEvents';

/** As big as projects get: 300 scenes with 100,000 instances and 50,000 events, about 20 MB in a file. */
export function buildBigProject(): Project {
  ProjectHelper.initializePlatforms();
  const project = ProjectHelper.createNewVNRTProject();
  for (let index = 0; index < 300; index++) {
    const scene = project.insertNewLayout(`Scene ${index}`, index);
    for (let number = 0; number < 20; number++)
      scene.objects.insertNewObject(project, 'Sprite', `Object ${number}`, number);
    scene.events.load(manyEvents(Math.ceil(50_000 / 300)));
    placeInstances(scene.instances, Math.ceil(100_000 / 300));
  }
  return project;
}

/** As users place them: each above the ones before, and then every tenth moved behind, on three layers. */
export function placeInstances(instances: InitialInstancesContainer, count: number): void {
  for (let index = 0; index < count; index++) {
    const instance = instances.insertNewInitialInstance();
    instance.objectName = `Object ${index % 20}`;
    instance.layer = ['', 'Background', 'Interface'][index % 3] ?? '';
    instance.zOrder = index % 10 === 0 ? 0 : index;
    instance.x = index * 12.5;
    instance.y = index % 480;
    instance.angle = index % 360;
  }
}
