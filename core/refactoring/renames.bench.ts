/*
 * Measures how long renaming an object takes in a project of 50 scenes with 1,000 events each.
 */
import { bench, describe } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import { manyEvents } from '../testing/manyEvents';
import { WholeProjectRefactorer } from '.';

ProjectHelper.initializePlatforms();
const project = ProjectHelper.createNewVNRTProject();
for (const name of ['Player', 'Hero']) project.objects.insertNewObject(project, 'Sprite', name, 0);
project.variables.insertNew('Lives', 0);
for (let index = 0; index < 50; index++) {
  const layout = project.insertNewLayout(`Scene ${index}`, index);
  for (let number = 0; number < 200; number += 5)
    layout.objects.insertNewObject(project, 'Sprite', `Enemy${number}`, 0);
  layout.events.load(manyEvents(1000));
}

describe('a project with 50,000 events', () => {
  let [oldName, newName] = ['Player', 'Hero'];
  bench('rename an object that they name everywhere', () => {
    // The object that has the new name steps aside as `Other`, so that the two can swap names.
    // Swapping the strings as well makes the next run rename the mentions back, so it finds work
    // to do again.
    project.objects.getObject(newName).setName('Other');
    WholeProjectRefactorer.globalObjectOrGroupRenamed(project, oldName, newName, false);
    project.objects.getObject(oldName).setName(newName);
    project.objects.getObject('Other').setName(oldName);
    [oldName, newName] = [newName, oldName];
  });
});
