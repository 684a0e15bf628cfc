/*
 * Measures how long tools take on a large project: reading it, searching the documentation, and
 * reading, searching or editing events in two scenes. All benchmarks share one project, built once
 * when the module loads.
 */
import { buildBigProject } from '@core/testing/bigProject';
import { manyEvents } from '@core/testing/manyEvents';
import { bench, describe } from 'vitest';
import { callTool } from '../testing/callTool';

const project = buildBigProject();
project.getLayout('Scene 1').events.load(manyEvents(10_000));

/**
 * Throws on a refused call, because a quick failure would otherwise be timed as a fast success.
 */
async function call(name: string, args: object): Promise<void> {
  const { success, message } = await callTool(project, name, args);
  if (!success) throw new Error(message);
}

describe('a project of 20 MB', () => {
  bench('read its overview', () => call('read_game_project_json', {}));
  bench('search the documentation', () => call('search_docs', { query: 'play a sound' }));
});

describe.each([
  ['a scene with 170 events', 'Scene 0'],
  ['a scene with 10,000 events', 'Scene 1'],
])('%s in it', (_, scene_name) => {
  bench('read the events', () => call('read_events_source', { scene_name }));
  bench('search the events', () => call('read_events_source', { scene_name, search: 'Enemy15' }));
  // This one writes to the shared project, so each iteration starts from what the previous one
  // left.
  bench('replace one event', () =>
    call('generate_events', {
      scene_name,
      extension_names_list: '',
      event_batches: [
        {
          placement_relation: 'replace_event_but_keep_existing_sub_events',
          placement_target_event_id: 'event-0',
          event_script: 'if DepartScene():\n  SetNumberVariable(Score, =, 1)',
        },
      ],
    }),
  );
});
