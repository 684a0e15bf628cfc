/** Projects in the cloud, in the real program: each folder of user data is the computer of somebody. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';
import {
  addScene,
  answer,
  createCloudGame,
  openAs,
  openCloudGame,
  readScenes,
  save,
} from './testing/cloudPeople';

let services: LocalServices;
beforeAll(async () => {
  services = await startServices();
});
afterAll(() => services.close());

const { ada, ben } = people;

test('two people work on a game in turn, and nobody replaces what they have not seen', async () => {
  const adas = await openAs(services, ada);
  await createCloudGame(adas.page, 'Moon');
  const [project] = [...services.state.projects.values()];
  project!.collaborators.push({
    projectId: project!.id,
    userId: ben.id,
    email: ben.email,
    feature: 'collaboration',
    level: 'writer',
  });

  const bens = await openAs(services, ben);
  await openCloudGame(bens.page, 'Moon');
  await bens.page.waitForSelector('#toolbar-preview-button');
  await addScene(bens.page, 'Ben');
  await save(bens.page);
  await bens.page.getByText('Project properly saved').waitFor();

  await addScene(adas.page, 'Ada');
  await save(adas.page);
  await adas.page.getByText('This project was modified by Ben on the').waitFor();
  await answer(adas.page, 'Cancel');
  await adas.page.getByText('The project was not saved.').waitFor();
  expect(readScenes(services, 'Moon')).toContain('Ben');
  await save(adas.page);
  await answer(adas.page, 'Overwrite');
  await adas.page.getByText('Project properly saved').waitFor();
  expect(readScenes(services, 'Moon')).toContain('Ada');
  // Ben's save is still in the history.
  expect(project!.versions.map(({ userId }) => userId)).toEqual([ada.id, ben.id, ada.id]);
});
