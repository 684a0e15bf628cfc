/*
 * Checks the generation services through the tools that use them, with test services answering the
 * requests. Each test is one ordered scenario on a single project: stopped, refused and failed
 * attempts come first and must leave nothing behind, then the same request succeeds. Steps
 * therefore depend on the earlier ones, for instance on a sound not being installed yet.
 */
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it } from 'vitest';
import { getCatalogue } from '../../../services/catalogue';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import type { EditorFunctionEnvironment } from '../model/EditorFunction';
import { callTool, levelScope, makeToolProject } from '../testing/callTool';
import { makeGenerationServices } from './generationServices';

getCatalogue();
const services = await startTestServices();

it('has events written from a description, with the sounds that they play, unless the user stops', async () => {
  const project = makeToolProject();
  const session = await signIn(services, people.ada);
  // The last argument takes the place of storing new resources, and does nothing.
  const makeServices = (access: Parameters<typeof makeGenerationServices>[1]) =>
    makeGenerationServices(project, access, async () => true);
  // `changes` is spread last, so a step can replace the services or add a signal.
  const write = (event: object, changes: Partial<EditorFunctionEnvironment> = {}) =>
    callTool(
      project,
      'generate_events',
      { scope: levelScope, extension_names_list: '', event_batches: [event] },
      { ...makeServices({ session }), relatedAiRequestId: 'chat', ...changes },
    );
  const description = { events_description: 'Play "jump.ogg" when the player jumps' };
  const read = () => JSON.stringify(project.getLayout('Level').events.save());

  const stop = new AbortController();
  const { signal } = stop;
  const stoppable = makeServices({ session, signal });
  // Neither this nor the search below is awaited yet, so that the abort arrives while both are
  // under way.
  const stopped = write(description, { ...stoppable, signal });
  const resources = [{ resourceName: 'coin.ogg', resourceKind: 'audio' }];
  const stoppedSearch = stoppable.searchAndInstallResources({ resources });
  stop.abort();
  await expect(stopped).rejects.toThrow('aborted');
  // A stopped search doesn't reject: the failure is caught for each resource and reported as its
  // status.
  expect((await stoppedSearch).results).toMatchObject([{ status: 'error' }]);
  expect(project.getResourcesManager().hasResource('coin.ogg')).toBe(false);
  // One failure is enough here, because a refusal with status 400 isn't retried.
  services.failNext('generation POST /ai-generated-event', new Refusal(400, 'too-vague'));
  expect((await write(description)).message).toContain('too-vague');
  const dead = 'connection ends';
  // Three in a row are needed to use up the attempts of `generationRetries`. With fewer, a retry
  // would succeed.
  services.failNext('generation POST /ai-generated-event', dead, dead, dead);
  expect((await write(description)).message).toContain('The service could not be reached');
  // None of the failed attempts may have left events in the layout.
  expect(read()).toBe('[]');

  expect(await write(description)).toMatchObject({
    success: true,
    newlyAddedResources: [{ resourceName: 'jump.ogg', status: 'resource-installed' }],
  });
  expect(read()).toContain('when the player jumps');
  expect(project.getResourcesManager().getResource('jump.ogg').getFile()).toMatch(/^http.*\.ogg$/);

  // Scripts need neither the service nor an account, but new sounds do.
  const signedOut = makeServices({ session: null });
  // An event given as a script is compiled locally, which is why it works without a session.
  expect(await write({ event_script: 'comment "Mine"' }, signedOut)).toMatchObject({ success: true });
  expect((await write(description, signedOut)).message).toContain('Not logged in');
  const sound = { event_script: 'always:\n  PlaySound(coin.ogg)' };
  expect(await write(sound, signedOut)).toMatchObject({ success: false });
  const down = new Refusal(503, 'library-down');
  services.failNext('generation POST /resource-search', down, down, down);
  // The events are kept although their sound couldn't be fetched, and the message tells which one
  // failed. Writing them again then installs it.
  expect(await write(sound)).toMatchObject({
    success: true,
    message: expect.stringMatching(/resources failed \("coin\.ogg": .*library-down/),
  });
  expect((await write(sound)).newlyAddedResources).toMatchObject([{ resourceName: 'coin.ogg' }]);
});

it('installs the font of the free library that a property names, unless the user stops', async () => {
  const project = makeToolProject();
  const objects = project.getLayout('Level').getObjects();
  const text = objects.insertNewObject(project, 'TextObject::Text', 'Score', 0).getConfiguration();
  const session = await signIn(services, people.ada);
  // The default applies only to undefined, so passing null really means signed out.
  const setFont = (name: string, user: typeof session | null = session, signal?: AbortSignal) =>
    callTool(
      project,
      'change_object_properties_effects',
      {
        scope: levelScope,
        object_name: 'Score',
        changed_properties: [{ property_name: 'font', new_value: name }],
      },
      { ...makeGenerationServices(project, { session: user, signal }, async () => true), signal },
    );
  const getFont = () => text.getProperties().get('font').getValue();

  const stop = new AbortController();
  // Left pending so that the abort comes before the font is installed.
  const stopped = setFont('Fredoka', session, stop.signal);
  stop.abort();
  await expect(stopped).rejects.toThrow('aborted');
  // Without a session there are no library kinds, so the warning only says that the font doesn't
  // exist. The signed-in case below mentions the library.
  expect(await setFont('Fredoka', null)).toMatchObject({
    warnings: expect.stringContaining('does not exist'),
  });
  expect(await setFont('No such letters')).toMatchObject({
    warnings: expect.stringContaining('free library'),
  });
  const down = new Refusal(503, 'library-down');
  services.failNext('generation POST /resource-search', down, down, down);
  expect(await setFont('Fredoka')).toMatchObject({ warnings: expect.stringContaining('library-down') });
  // The property must still be empty after the stop and the three failures, not name a font that
  // the project lacks.
  expect(getFont()).toBe('');
  expect(await setFont('Fredoka')).toMatchObject({
    success: true,
    newlyAddedResources: [{ resourceName: 'Fredoka' }],
  });
  expect(getFont()).toBe('Fredoka');

  // The user closes the project while the library answers.
  const late = setFont('Bangers');
  // The call is awaited only after the deletion. It must notice that its object is gone and answer
  // with a message, instead of using it.
  project.delete();
  expect((await late).message).toContain('deleted "Score"');
});
