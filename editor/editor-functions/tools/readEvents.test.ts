/*
 * These tests call `read_events_source` and `read_scene_events` through `callTool`, on projects
 * whose events were first written from EventScript by `writeEvents`. They cover what is shown of a
 * sheet, how filters select events, and what gives way when the text exceeds the budget. The tests
 * that need one particular size or shape of sheet build their own project, and the others share
 * `level`, which works because reading leaves it as it was.
 */
import type { Project } from '@core/library';
import { buildRichProject } from '@core/testing/richProject';
import { beforeAll, expect, it } from 'vitest';
import { callTool, levelScope } from '../testing/callTool';
import { makeStageProject, writeEvents } from '../testing/writeEvents';

/**
 * Numbers start at 1, so that `getLine` gets the same number that an excerpt shows for that line
 * of code.
 */
const repeat = (count: number, getLine: (number: number) => string) =>
  Array.from({ length: count }, (_, index) => getLine(index + 1)).join('\n');

const read = (project: Project, args: object = {}) =>
  callTool(project, 'read_events_source', { scope: levelScope, ...args });

async function makeLevel(event_script: string): Promise<Project> {
  const project = makeStageProject();
  await writeEvents(project, { event_script });
  return project;
}

/**
 * Ids follow positions: the link is event-0, the group event-1, `if once` event-1.0 with `always`
 * event-1.0.0 and `else` event-1.0.1 in it, and the comment event-1.1. Adding an event in the
 * middle shifts the ids that the tests below expect.
 */
let level: Project;
beforeAll(async () => {
  level = await makeLevel(`link "Level"
group "Rules":
  if once:
    Hide(Hero)
    always:
      Hide(Coin)
    else:
      SetStringVariable(Log, =, "Coins")
  comment "End"`);
});

it('shows one level of sub-events by default, and says where links lead', async () => {
  expect(await read(level)).toMatchObject({
    eventScript: `link "Level"  # event-0
group "Rules":  # event-1
  if once:  # event-1.0
    Hide(Hero)
    # ... 2 sub-event(s) (2 action(s)) not shown: read event_ids: ["event-1.0"] to see them.
  comment "End"  # event-1.1`,
    selectedEventIds: ['event-0', 'event-1'],
    notes: [expect.stringContaining('{ type: "scene", scene_name: "Level" }')],
  });
});

it('shows a deep event with its ancestors as context', async () => {
  // Only event-1.0.0 names Coin. Its two ancestors appear without being selected, so the
  // `Hide(Hero)` of event-1.0 is merely counted as one line, and so are the siblings on each
  // level.
  expect(
    (await read(level, { object_names: ['Coin'] })).eventScript,
  ).toBe(`# ... 1 other event(s) here (event-0)
group "Rules":  # event-1
  if once:  # event-1.0
    # ... 1 line(s) of this parent event (shown only as context) not displayed: read event_ids: ["event-1.0"] to see them.
    always:  # event-1.0.0
      Hide(Coin)
    # ... 1 other event(s) here (event-1.0.1)
  # ... 1 other event(s) here (event-1.1)`);
});

// An event inside another selected one isn't listed again: "1.0" lies in the group "Rules", and
// "HIDE(" also matches event-1.0.0 inside event-1.0. Filters combine, so "link" finds nothing
// within "Rules", although event-0 matches it.
it.each([
  [{ event_ids: ['1.0', ' rules', 'event-9'] }, ['event-1'], 'No event found for id or group name "event-9"'],
  [{ search: 'HIDE(' }, ['event-1.0'], undefined],
  [{ search: 'coins', event_ids: ['Rules'] }, ['event-1.0.1'], 'is an `else` event'],
  [{ search: 'link', event_ids: ['Rules'] }, [], 'No event matches the given filters'],
])('selects by %j', async (args, ids, note) => {
  const { selectedEventIds, notes } = await read(level, args);
  expect(selectedEventIds).toEqual(ids);
  // Without an expected note, `note && …` is undefined, which requires that there is no first
  // note.
  expect(notes?.[0]).toEqual(note && expect.stringContaining(note));
});

it('collapses, then drops, then cuts what is over the budget', async () => {
  const actions = (count: number, indent: string) => repeat(count, () => `${indent}Hide(Hero)`);
  // The budget is raised from 1 to 2000. The inner event takes 200 lines of 15 characters, so
  // about 3000, and is collapsed into its parent.
  const deep = await read(await makeLevel(`always:\n  always:\n${actions(200, '    ')}`), { max_chars: 1 });
  expect(deep.notes).toEqual([expect.stringContaining('Some sub-events were collapsed')]);

  // Nothing can be collapsed here, as no event has sub-events. Each takes about 790 characters, so
  // two fit in 2000 and the third would not.
  const wide = await read(await makeLevel(repeat(5, () => `always:\n${actions(60, '  ')}`)), {
    max_chars: 2000,
  });
  expect(wide).toMatchObject({ truncated: true, selectedEventIds: ['event-0', 'event-1'] });
  expect(wide.notes[0]).toContain('3 selected event(s) not shown (event-2, event-3, event-4)');

  // A single event of about 5200 characters can be neither collapsed nor dropped, so its text is
  // cut. Between 1956 and 2000 characters remain, and the marker line comes on top of them.
  const long = await read(await makeLevel(`always:\n${actions(400, '  ')}`), { max_chars: 2000 });
  expect(long.eventScript).toMatch(/^always.{1950,1994}\n# \(output truncated\)$/s);
});

it('gives excerpts of code that is too large', async () => {
  const code = repeat(300, (line) => `run(${[10, 12, 14, 30].includes(line) ? '"Needle"' : line});`);
  const project = await makeLevel(`js """\n${code}\n"""`);
  // The code goes to `jsCodeExcerpt` instead of the script, so no event counts as selected. The
  // note gives the line after the excerpt, from which the next call can go on.
  const range = await read(project, { max_chars: 2000, js_from_line: 100 });
  expect(range).toMatchObject({ eventScript: '# (output truncated)', selectedEventIds: [] });
  expect(range.jsCodeExcerpt.code).toMatch(/^100\trun\(100\);/);
  expect(range.notes[0]).toContain(`js_from_line: ${range.jsCodeExcerpt.toLine + 1}`);

  const { jsCodeExcerpt } = await read(project, { max_chars: 2000, search: 'needle' });
  // The replacement leaves just the line numbers. Each match has three lines around it: those of
  // 10, 12 and 14 overlap and merge into 7 to 17, while 30 gives 27 to 33 after a `--`.
  expect(jsCodeExcerpt.code.replace(/\t.*\n?/g, ' ')).toBe(
    '7 8 9 10 11 12 13 14 15 16 17 --\n27 28 29 30 31 32 33 ',
  );
});

it('tells what the events of a function can name', async () => {
  const project = buildRichProject();
  const extension = project.extensions[0]!;
  const object = extension.objects.getAt(0);
  const scope = { type: 'custom_object', extension_name: extension.name, custom_object_name: object.name };
  expect((await read(project, { scope })).message).toContain('`function_name` is required');
  const { eventScript } = await read(project, {
    scope,
    function_name: object.eventsFunctions.functions[0]!.name,
  });
  // The summary comes before the first event, and a list without items gives no line: here there
  // is none for parameters.
  expect(eventScript).toMatch(
    /^# properties: Cargo\n# child objects: Hull, Sail\n# extension variables: global BoatsCount; scene Tide\nalways/,
  );
});

it('reads a scene as sentences', async () => {
  // The scene is named by a flat `scene_name` here, though the tool declares a `scope`, so calls
  // have to accept this form too.
  const readSentences = (project: Project) => callTool(project, 'read_scene_events', { scene_name: 'Level' });
  expect((await readSentences(level)).eventsAsText).toContain('Hide Hero');
  expect((await readSentences(makeStageProject())).eventsAsText).toBe('This scene has no events.');
});
