/*
 * Exercises the `generate_events` tool from batches of EventScript to the changed project, mostly
 * through `writeEvents`, and with a replaced `generateEvents` service where the answer or its
 * timing matters. A typical case builds a sheet with `makeLevel`, sends batches made by `at`, and
 * reads the result back as an outline, as EventScript or as saved JSON. Several refusal cases
 * compare the saved project before and after, because a refusal must leave no variable or behavior
 * behind. Event ids are positions in the sheet, so the expected results depend on the order of
 * events in the starting script.
 */
import type { EventsList, Project } from '@core/library';
import { buildRichProject } from '@core/testing/richProject';
import { openHistory, redoEdit, undoEdit } from '@editor/project/edits/edit';
import { openInDialog } from '@editor/project/testing/openInDialog';
import type { GeneratedChange } from '@editor/services/generatedEvents';
import { describe, expect, it } from 'vitest';
import type { EventBatch } from '../events/generateEventsArguments';
import { callTool, levelScope, makeToolEnvironment } from '../testing/callTool';
import { makeStageProject, readLevel, toEventScript, writeEvents } from '../testing/writeEvents';

/**
 * Builds the starting sheet with the tool under test, so the script goes through the same checks
 * as the batches that follow. The `expect` in here makes a typo in a starting script fail at once,
 * instead of letting a later case run against an empty level.
 */
async function makeLevel(script: string): Promise<Project> {
  const project = makeStageProject();
  expect(await writeEvents(project, { event_script: script })).toMatchObject({ success: true });
  return project;
}

/**
 * Without a script, as for `delete`, `event_script` is present but undefined. Cases that need
 * `edits` or an expected parent or source spread the result and add the field.
 */
const at = (
  relation: EventBatch['placement_relation'],
  target: string,
  event_script?: string,
): EventBatch => ({
  placement_relation: relation,
  placement_target_event_id: target,
  event_script,
});
/**
 * The two relations that replace an event differ in what happens to its children: `keep` moves the
 * existing sub-events into the new event, `entire` drops them with the old one. `as const` keeps
 * the literal types that `at` asks for.
 */
const [keep, entire] = [
  'replace_event_but_keep_existing_sub_events',
  'replace_entire_event_and_sub_events',
] as const;

const getCoin = (project: Project) => project.getLayout('Level').objects.getObject('Coin');

/** "a(b) c" stands for groups and comments of these names. */
const outline = (project: Project) =>
  JSON.stringify(project.getLayout('Level').events.save(), (_, value) =>
    value?.type ? (value.comment ?? { [value.name]: value.events }) : value,
  )
    .replace(/^\[|\]$|["{}:]/g, '')
    .replace(/,/g, ' ');

describe('placements', () => {
  // Gives the ids event-0 for a, event-1 for G, event-1.0 for b, event-1.1 for c and event-2 for
  // d. The cases below count on these positions.
  const sheet = 'comment "a"\ngroup "G":\n  comment "b"\n  comment "c"\ncomment "d"';
  const note = (text: string) => `comment "${text}"`;

  // Ids keep their meaning while the batches of one call are applied. In the third case G at
  // position 1 becomes x and y, and z for "before 1" still lands in front of them: a z x y d.
  // Targets may also be a group name in other case or with spaces (" g"), or a bare position
  // ("1"). In the fourth, "event-1.0, event-0,0" names event-0 twice and removes it once, and the
  // kept c comes before the new x.
  it.each<[EventBatch[], string]>([
    [[{ event_script: note('x') }, { event_script: note('y') }], 'a G[b c] d x y'],
    [
      [at('insert_before_event', 'event-2', note('x')), at('insert_after_event', ' g', note('y'))],
      'a G[b c] y x d',
    ],
    [[at(entire, 'G', `${note('x')}\n${note('y')}`), at('insert_before_event', '1', note('z'))], 'a z x y d'],
    [[at(keep, 'G', `group "H":\n  ${note('x')}`), at('delete', 'event-1.0, event-0,0')], 'H[c x] d'],
    [
      [
        at('delete', 'event-0'),
        at('insert_as_sub_event', 'event-1', note('x')),
        at(entire, 'event-1.1', note('y')),
      ],
      'G[b y x] d',
    ],
  ])('use the ids from before the call: %j', async (batches, expected) => {
    const project = await makeLevel(sheet);
    expect(await writeEvents(project, ...batches)).toMatchObject({ success: true });
    expect(outline(project)).toBe(expected);
  });

  // These relations merge the script's conditions and actions into the target instead of adding an
  // event. The target's local N survives in the four cases, and the script inserted at the end may
  // use N although it doesn't declare it. `pass` stands for no actions, so
  // `replace_all_conditions` leaves Hide(Hero) alone.
  it.each([
    [
      'insert_actions_conditions_at_start',
      'if once:\n  Hide(Coin)',
      'if once and DepartScene():\n  local number N = 1\n  Hide(Coin)\n  Hide(Hero)',
    ],
    [
      'insert_actions_conditions_at_end',
      'always:\n  SetX(Coin, =, N)',
      'if DepartScene():\n  local number N = 1\n  Hide(Hero)\n  SetX(Coin, =, N)',
    ],
    [
      'replace_all_actions',
      'if DepartScene():\n  Hide(Coin)',
      'if DepartScene():\n  local number N = 1\n  Hide(Coin)',
    ],
    ['replace_all_conditions', 'if once:\n  pass', 'if once:\n  local number N = 1\n  Hide(Hero)'],
  ] as const)('%s changes the lists of the target', async (relation, script, expected) => {
    const project = await makeLevel('if DepartScene():\n  local number N = 1\n  Hide(Hero)');
    await writeEvents(project, at(relation, 'event-0', script));
    expect(readLevel(project)).toBe(expected);
  });

  // The addition is listed first on purpose. Had the replacement cleared the list as it stands at
  // its turn, Hide(Coin) would be gone. Just the actions from before the call are replaced, which
  // puts Show(Hero) in their place and keeps the added action behind it.
  it('replace the actions from before the call, not those that another batch adds', async () => {
    const project = await makeLevel('always:\n  Hide(Hero)');
    const addition = at('insert_actions_conditions_at_end', 'event-0', 'always:\n  Hide(Coin)');
    const replacement = at('replace_all_actions', 'event-0', 'always:\n  Show(Hero)');
    await writeEvents(project, addition, replacement);
    expect(readLevel(project)).toBe('always:\n  Show(Hero)\n  Hide(Coin)');
  });

  it.each<[EventBatch[], string]>([
    [[at('delete', 'event-9')], 'No event found for "event-9"'],
    [[at('append_to_end', 'G', note('x'))], 'use `insert_as_sub_event`'],
    [[at('insert_as_sub_event', 'event-0', note('x'))], "can't have sub-events"],
    [[at(keep, 'G', note('x'))], "can't have any"],
    [[at(entire, 'G', '# nothing')], 'use the `delete` relation'],
    [
      [at(entire, 'G', 'group "G":\n  # ... 2 sub-event(s) (0 action(s)) not shown\n  pass')],
      'they would be lost',
    ],
    [
      [at('delete', 'G'), at('insert_after_event', 'event-1.0', note('x'))],
      'Batch 2: Batch 1 replaces or deletes',
    ],
    [
      [1, 2].map(() => at('replace_all_actions', 'event-3', 'always:\n  Hide(Hero)')),
      'also uses `replace_all_actions` on event-3',
    ],
    [
      [at('replace_all_actions', 'event-3', 'if once:\n  Hide(Hero)')],
      "would ignore the script's conditions",
    ],
    [
      [at('replace_all_actions', 'event-3', 'always:\n  always:\n    pass')],
      'without local variables or sub-events',
    ],
    [[at('insert_after_event', 'event-3', 'if once:\n  pass')], 'would separate an `else` from its `if`'],
    [[at('insert_after_event', 'G', 'else:\n  pass')], '`else` must follow an `if`'],
    [[{ ...at('delete', 'event-1.0'), placement_expected_parent_event_id: 'event-0' }], 'is in event-1'],
    [
      [{ ...at('delete', 'event-0'), expected_event_source: 'comment "d"  # event-0' }],
      'starts with `comment "a"`',
    ],
    [[{ events_description: 'Jump' }], 'Without the Kelvaro AI'],
    [
      [{ ...at(keep, 'G'), edits: [{ old_string: '12\tgroup "G":\n x', new_string: '' }] }],
      'line numbers and tabs copied from a numbered excerpt. Its first line is found at line(s) 1:',
    ],
    [
      [{ ...at(entire, 'G'), edits: [{ old_string: 'comment', new_string: '' }] }],
      'found 2 times (at lines 2, 3)',
    ],
  ])('refuses %j', async (batches, expected) => {
    const project = await makeLevel(`${sheet}\nalways:\n  pass\nelse:\n  pass`);
    // Saves the whole project and not just the sheet, so a variable, behavior or object setting
    // changed ahead of the refusal would show up too.
    const before = JSON.stringify(project.save());
    const result = await writeEvents(project, ...batches);
    // A refusal arrives in one of two ways: a problem in the script comes as diagnostics with line
    // numbers, while a problem with the batches or edits themselves is told in `message`.
    expect(result.generatedEventsErrorDiagnostics ?? result.message).toContain(expected);
    expect(JSON.stringify(project.save())).toBe(before);
  });

  // A case without a second element must succeed. Deleting event-1 alone is refused even though
  // event-0 is an `if` as well: event-2 would then continue the chain of event-0 and silently
  // change its meaning. The check looks at the outcome of the whole call, so deleting event-1 in
  // one batch and the rest of its chain, event-2 and event-4, in another is accepted.
  it.each<[EventBatch[], string?]>([
    [[at('delete', 'event-1')], 'event-2 is an `else`'],
    [[at('delete', 'event-1, event-2')], 'event-4 is an `else`'],
    [[at('delete', 'event-1'), at('delete', 'event-2, event-4')]],
    [[at('delete', 'event-1, event-2'), at(entire, 'event-4', 'if once:\n  pass')]],
    [[at('delete', 'event-2')]],
    [[at(entire, 'event-1', 'if once:\n  pass\nalways:\n  Hide(Hero)')], 'event-2 is an `else`'],
    [[at(keep, 'event-2', 'always:\n  Hide(Hero)\nif once:\n  pass')]],
    [[at('replace_all_conditions', 'event-2', 'always:\n  pass')], 'event-4 is an `else`'],
    [[at(keep, 'event-3', 'if once:\n  pass')], 'would separate an `else` from its `if`'],
    [[at('insert_after_event', 'event-2', 'else:\n  pass')], 'would separate an `else` from its `if`'],
    [[at('insert_after_event', 'event-2', 'else if once:\n  pass')]],
    [[at('insert_after_event', 'event-4', 'else:\n  pass')], '`else` must follow an `if`'],
    [
      [at(entire, 'event-0', 'always:\n  Hide(Hero)'), at('insert_after_event', 'event-0', 'else:\n  pass')],
      'would lose event-0',
    ],
    [
      ['if once:\n  pass', 'else:\n  pass'].map((script) => at('insert_after_event', 'event-0', script)),
      'would lose event-0',
    ],
  ])('keep an `else` with its `if`: %j', async (batches, problem) => {
    const anIf = 'if once:\n  pass';
    // The sheet has event-0 and event-1 as separate `if` events, event-2 as `else if`, event-3 as
    // a disabled `if` and event-4 as `else`. The disabled event doesn't break the chain, so
    // event-4 belongs to event-1 and event-2 across event-3.
    const project = await makeLevel(`${anIf}\n${anIf}\nelse ${anIf}\ndisabled ${anIf}\nelse:\n  Hide(Hero)`);
    const { success, generatedEventsErrorDiagnostics } = await writeEvents(project, ...batches);
    // For an accepted case `problem` is undefined, which makes the expected pair `[true,
    // undefined]`: success also means that no diagnostics are given.
    expect([success, generatedEventsErrorDiagnostics]).toEqual([
      !problem,
      problem && expect.stringContaining(problem),
    ]);
  });
});

// The second column is the hint that lets the writer correct the script without another look at
// the project: a close name, the right instruction for the kind of variable, or the syntax that is
// expected. A hint that merely says the line is wrong would fail here.
it.each([
  ['Hide(Hero)', 'indent it below `always:`'],
  ['if once\n  pass', 'must end with a colon'],
  ['if once or DepartScene():\n  pass', 'Or(FirstCondition()'],
  ['if Result > 3:\n  pass', 'is not a condition'],
  ['if once:\nalways:\n  pass', 'The event is empty'],
  ['if Delete(Hero):\n  pass', 'Delete is an action, not a condition'],
  ['if KeyFromTextPressed("space"):\n  pass', 'Did you mean "Space"?'],
  ['if NumberVariable(Resutl, >, 1):\n  pass', 'Did you mean "Result"?'],
  ['if VariableHasChild(Hero.Bag, "Gem"):\n  pass', 'ObjectVariableHasChild(Hero, Bag, ...)'],
  ['if KeyPressed(Spacebar):\n  pass', 'KeyPressed is outdated'],
  ['if BooleanVariable(Flag):\n  pass', 'one of True False'],
  ['if BooleanObjectVariable(Hero, Dead):\n  Delete(Hero)', 'argument 3 (Value): It is missing'],
  ['if NumberObjectVariable(Hero, Hero.Health, <=, 0):\n  pass', 'without its owner: Health'],
  ['if NumberVariable(Scene.Result, >, 1):\n  pass', 'without its owner: Result'],
  ['if once and DepartScene():\n  pass', 'Write `once` last'],
  ['// Score\nalways:\n  pass', 'A comment starts with `#`'],
  ['for each Coins:\n  pass', 'Did you mean "Coin"?'],
  ['link "Levl"', 'Did you mean "Level"?'],
  ['js """\nif (\n"""', 'syntax error'],
])('says what is wrong with the event %j', async (script, expected) => {
  const { generatedEventsErrorDiagnostics } = await writeEvents(makeStageProject(), {
    event_script: `# One\n${script}`,
  });
  expect(generatedEventsErrorDiagnostics).toMatch(/^Line 2: /);
  expect(generatedEventsErrorDiagnostics).toContain(expected);
});

// Covers single actions that are nearly right: unknown or outdated names, wrong counts of
// arguments, values outside a fixed list, and instructions for another kind of variable. Some
// hints list what the stage project really has, such as its layers or Hero's animations, so
// changing that project can change these texts.
it.each([
  ['Destroy(Hero)', 'Delete({object})'],
  ['SimulateJumpKey(Hero)', 'PlatformBehavior::SimulateJumpKey({object}'],
  ['Hide(Heros)', 'Did you mean "Hero"?'],
  ['Hide(Hero, 1)', 'takes 1 argument(s)'],
  ['SetX(Hero, 5)', 'Write one of: = + - * /'],
  ['SetX(Hero, =, Hero.x())', 'Did you mean "X"?'],
  ['SetX(Hero, =, "1', 'A closing `"` is missing'],
  ['SetNumberVariable(Log, =, 1)', 'use SetStringVariable'],
  ['SetNumberVariable(Hero.Health, =, 1)', 'SetNumberObjectVariable(Hero, Health, ...)'],
  ['TopDownMovementBehavior::SimulateLeftKey(Hero, TopDown)', 'this behavior is named Walking'],
  ['AnimatableCapability::AnimatableBehavior::SetName(Label, Animation, =, "A")', 'none can be added'],
  [
    'AnimatableCapability::AnimatableBehavior::SetName(Hero, Animation, =, "Run")',
    'Choose from: "Idle", "Walk"',
  ],
  ['ShowLayer("UI")', 'Choose from: "", "Sky"'],
  ['SceneBackground("red")', '"255;128;0"'],
  ['Tween::TweenSceneVariableNumber3("a", Result, 1, "bouncy", 1)', 'Choose from: "linear"'],
  ['SetNumberVariable(Result, =, List.length)', 'VariableChildCount(List)'],
  ['SetNumberVariable(Result, =, Hero.Health())', 'write `Hero.Health`'],
  ['PlaySound(jump.ogg)', 'Its resources of kind audio: none'],
  ['await Hide(Hero)', 'remove `await`'],
  ['SetReturnNumber(1)', 'only works in the functions'],
  ['local number N = "1"', 'initial value is of type string'],
])('says what is wrong with the action %j', async (action, expected) => {
  const script = `always:\n  SetNumberVariable(Fresh, =, 1)\n  ${action}`;
  const project = makeStageProject();
  const { generatedEventsErrorDiagnostics } = await writeEvents(project, { event_script: script });
  expect(generatedEventsErrorDiagnostics).toMatch(/^Line 3: /);
  expect(generatedEventsErrorDiagnostics).toContain(expected);
  expect(project.getLayout('Level').getVariables().has('Fresh')).toBe(false);
});

// Gives the scene an array named like the object Hero, and Hero a structure named List. `Hero.X()`
// must still be read as an expression of the object, and `List.Swords` as a child of Hero's own
// variable, whatever the scene holds under the same names.
it('keeps apart arrays of the scene, and objects and their variables that are called alike', async () => {
  const project = makeStageProject();
  const { objects, variables } = project.getLayout('Level');
  variables.insertNew('Hero', 0).castTo('array');
  objects.getObject('Hero').getVariables().insertNew('List', 0).castTo('structure');
  const event_script =
    'always:\n  SetNumberObjectVariable(Hero, List.Swords, =, 1)\n  SetNumberVariable(Result, =, Hero.X())';
  expect(await writeEvents(project, { event_script })).toMatchObject({ success: true });
});

// Missing variables take their type from the way they are used: Won becomes a boolean from a
// boolean condition, Save a structure from `Save.best`, Names an array because a string is added
// to it, and Player a string because stored text is read into it. The script also mixes in
// spellings such as `==`, lower case `true` and quoted object names, which must be normalized when
// written.
it('declares variables, adds behaviors, and accepts other spellings of words', async () => {
  const project = makeStageProject();
  const { message } = await writeEvents(
    project,
    {
      event_script:
        'if BooleanVariable(Won, true) and NumberVariable(Lives, ==, Save.best + Rock.Weight):\n  pass',
    },
    {
      event_script: `always:
  SetNumberVariable(Save.best, +=, Coin.Jumper::JumpSpeed())
  SetNumberVariable(ชีวิต, =, 3)
  AddStringToVariable(Names, "x")
  ReadStringFromStorage("Saves", "Name", Player)
  Tween::TweenSceneVariableNumber3("a", Goal, 1, "linear", 1)
  SetNumberObjectVariable("Things", Weight, "=", 1)
  PlatformBehavior::SimulateJumpKey(Things, Jumper)
  TopDownMovementBehavior::SimulateLeftKey(Hero)`,
    },
  );
  // A behavior that had to be added is named in the message, so whoever wrote the events learns
  // that objects changed too and not just the sheet.
  expect(message).toContain('behavior Jumper (PlatformBehavior::PlatformerObjectBehavior) of Things');
  const { variables, objects } = project.getLayout('Level');
  const getType = (name: string) => vn.Variable.typeAsString(variables.get(name).getType());
  const names = ['Won', 'Lives', 'Save', 'Names', 'Player', 'Goal', 'ชีวิต'];
  const types = ['boolean', 'number', 'structure', 'array', 'string', 'number', 'number'];
  expect(names.map(getType)).toEqual(types);
  // Things stands for both Coin and Rock here. A variable or behavior used through it has to exist
  // on both of them, or the event would work for a part of the group.
  for (const object of [objects.getObject('Coin'), objects.getObject('Rock')])
    expect([object.variables.has('Weight'), object.hasBehaviorNamed('Jumper')]).toEqual([true, true]);
  // The `s` flag lets the pattern run across lines. It proves the normalized forms: `true` became
  // `True`, `==` became `=`, the quotes around Things are gone, and the behavior left out for Hero
  // was filled in as Walking.
  expect(readLevel(project)).toMatch(
    /\(Won, True\).*\(Lives, =, .*best, \+, .*\(Things, Weight, =, 1\).*\(Hero, Walking\)/s,
  );
});

// Each of these spellings can be read in one way, so refusing it would cost a round trip for
// nothing: `&&` for `and`, a semicolon after an action, `True` as an initial value, a hex color, a
// CSS easing curve, and the type of a behavior where its name belongs. The last one turns into
// PlatformerObject, the name of the behavior on Coin.
it('accepts what other languages are used to, where it has only one meaning', async () => {
  const project = await makeLevel(
    'if DepartScene() && once:\n  local boolean On = True\n  Hide(Hero);\n  PlatformBehavior::SimulateJumpKey(Coin, PlatformBehavior::PlatformerObjectBehavior)\n  SceneBackground("#ff8000")\n  Tween::TweenSceneVariableNumber3("a", Result, 1, "cubic-bezier(0, 0, 1, 1)", 1)',
  );
  expect(readLevel(project)).toMatch(
    /^if DepartScene\(\) and once:\n.* = true\n {2}Hide\(Hero\)\n.*\(Coin, PlatformerObject\)/,
  );
});

it('asks for comments above an event, not among its actions', async () => {
  const script = 'always:\n  comment "Hidden"\n  Hide(Hero)';
  const { generatedEventsErrorDiagnostics } = await writeEvents(makeStageProject(), { event_script: script });
  expect(generatedEventsErrorDiagnostics).toMatch(/^Line 3: .*\n.*Put it above the event/);
});

it('leaves events alone that the editor takes for complete', async () => {
  const project = await makeLevel('if BooleanVariable(Flag, False):\n  Hide(Hero)');
  // Empties the value of the condition directly in the project, because the tool would refuse to
  // write such a condition. The edit below touches the action alone, yet the whole event is
  // compiled again, so an argument that was already empty may not block it.
  project.getLayout('Level').events.getEventAt(0).conditions!.instructions[0]!.setParameter(1, '');
  const edits = [{ old_string: 'Hide', new_string: 'Show' }];
  expect(await writeEvents(project, { ...at(entire, 'event-0'), edits })).toMatchObject({ success: true });
});

it.each([
  ['repeat 6 times index I:', true],
  ['repeat 6 times:', false],
  ['repeat 6 times index J:', false],
])('lets the sub-events that stay use their variables: %s', async (header, success) => {
  const project = await makeLevel(
    'repeat 4 times index I:\n  local number Size = 2\n  repeat I times:\n    SetX(Hero, =, I * Size)',
  );
  const script = `${header}\n  local number Size = 3\n  pass`;
  const result = await writeEvents(project, at(keep, 'event-0', script));
  expect(result.success).toBe(success);
  if (!success)
    expect(result.generatedEventsErrorDiagnostics).toMatch(/^Line 1: .*\n {2}Its sub-events stay/);
});

it('changes only what an edit names, in one undo step', async () => {
  const project = await makeLevel(
    'group "G":\n  if Not(Collision(Hero, Coin)):\n    Hide(Rock)\n    SetX(Hero, =, 1)',
  );
  const { events, objects } = project.getLayout('Level');
  // The color must survive an edit of the group's text. The comparison of the saved events further
  // down would reveal it if the group were rebuilt from its EventScript alone.
  vn.asGroupEvent(events.getEventAt(0)).setBackgroundColor(1, 2, 3);
  // Leaves `Hide(Rock)` pointing to an object that no longer exists. An edit of another line must
  // still go through, with the old problem mentioned in the message as already there instead of
  // counting as a failure.
  objects.removeObject('Rock');
  const before = JSON.stringify(events.save());
  const target = { kind: 'events', place: { project }, events } as const;
  const closeHistory = openHistory(target, 10);

  const result = await writeEvents(project, {
    ...at(entire, 'G'),
    edits: [{ old_string: '=, 1', new_string: '=, 2' }],
  });
  expect(result.message).toMatch(/already there.*Hide\(Rock\)/s);
  expect(result.editedEventSnippets).toEqual([
    {
      eventId: 'event-0',
      replacements: 'Edit 1 replaced 1 occurrence (line 4).',
      snippet: expect.stringMatching(/^1\tgroup.*4\t {4}SetX\(Hero, =, 2\)$/s),
    },
  ]);
  // The edit marks events with the id of the generation, which would differ from `before` without
  // being a change of content. With these ids taken out, a single difference may remain: the value
  // "1" that became "2".
  const withoutIds = (json: string) => json.replace(/"aiGeneratedEventId":"[^"]*",/g, '');
  expect(withoutIds(JSON.stringify(events.save()))).toBe(withoutIds(before).replace('"1"', '"2"'));
  // One undo has to restore everything. This time the ids are compared as well, since the step
  // must also take back the marks it has set.
  undoEdit(target);
  expect(JSON.stringify(events.save())).toBe(before);
  closeHistory();
});

// The second column returns what the user has open: the variables of the scene, those of Coin, or
// Coin itself. In the last two cases the action names Things, so one opened member is enough to
// refuse the action for the whole group.
it.each<[string, (project: Project) => object]>([
  ['SetNumberVariable(Fresh, =, 1)', (project) => project.getLayout('Level').variables],
  ['SetNumberObjectVariable(Things, Fresh, =, 1)', (project) => getCoin(project).variables],
  ['PlatformBehavior::SimulateJumpKey(Things, Jumper)', getCoin],
])('adds nothing that a dialog would take back: %s', async (action, getOpened) => {
  const project = makeStageProject();
  const before = JSON.stringify(project.save());
  openInDialog(getOpened(project));
  // The first action needs a variable on Hero, which isn't open anywhere and could be added
  // without trouble. That the project stays unchanged shows that the needs of the whole script are
  // checked before the first of them is met.
  const script = `always:\n  SetNumberObjectVariable(Hero, Fresh, =, 1)\n  ${action}`;
  const { message } = await writeEvents(project, { event_script: script });
  expect(message).toMatch(/ is open in .* Ask the user to close it, then retry\.$/);
  expect(JSON.stringify(project.save())).toBe(before);
});

// Variables declared for generated events belong to the same undo step, so undo and redo move them
// together with the events. After that, the test gives two of the three variables a reason to
// stay: Shared gets used elsewhere, and Tuned gets a value of its own.
it('leaves no variables behind when its events are undone, but those with other uses or a new value', async () => {
  const project = makeStageProject();
  const { events, variables } = project.getLayout('Level');
  const target = { kind: 'events', place: { project }, events } as const;
  const closeHistory = openHistory(target, 10);
  const getNames = () => variables.variables.map(({ name }) => name);
  const [scene, result] = [getNames(), (name: string) => `SetNumberVariable(${name}, =, 1)`];
  const script = ['always:', result('Fresh'), result('Shared'), result('Tuned')].join('\n  ');
  await writeEvents(project, { event_script: script });
  expect(getNames()).toHaveLength(scene.length + 3);

  undoEdit(target);
  expect(getNames()).toEqual(scene);
  redoEdit(target);
  expect(getNames()).toHaveLength(scene.length + 3);

  variables.get('Tuned').setValue(5);
  variables.ensurePersistentUuids();
  const others = project.insertNewExternalEvents('Others', 0);
  others.setAssociatedLayout('Level');
  // Copies the event into external events and cuts the copy down to its middle action, the one
  // that uses Shared. The action at index 2 goes first so that index 0 still means the same action
  // afterwards.
  others.events.insertEvent(events.getEventAt(0), 0);
  const { actions } = others.events.getEventAt(0);
  actions?.removeAt(2);
  actions?.removeAt(0);
  undoEdit(target);
  // Fresh has neither another use nor a new value, so it alone disappears with the events. Sorting
  // keeps the expectation independent of where the variables stand in the list.
  expect(
    getNames()
      .filter((name) => !scene.includes(name))
      .sort(),
  ).toEqual(['Shared', 'Tuned']);
  closeHistory();
});

// The edits of a `js` event bypass the generation of events. The stored code has no indentation,
// while `first` quotes it with the two spaces that it had in the sheet, and the text has to match
// nevertheless.
it('edits the code of a js event directly, also with the indentation of a listing', async () => {
  const project = await makeLevel('always:\n  js """\n  let a = 1;\n  a += a;\n  """');
  const edit = (...edits: NonNullable<EventBatch['edits']>) => ({ ...at(keep, 'event-0.0'), edits });
  const first = { old_string: '  let a = 1;\n  a', new_string: '  let a = 2;\n  a' };
  // Two batches for one event would both start from the present code, so the second would
  // overwrite the first. Both this mix and a script batch next to a code edit are refused, which
  // is why the final write still finds `let a = 1`.
  expect((await writeEvents(project, edit(first), edit(first))).message).toContain('in the same batch');
  expect((await writeEvents(project, edit(first), { event_script: 'link "Level"' })).message).toContain(
    'of their own',
  );
  const { editedEventSnippets } = await writeEvents(
    project,
    edit(first, { old_string: 'a', new_string: '$&', replace_all: true }),
  );
  expect(editedEventSnippets[0]).toMatchObject({
    replacements: 'Edit 1 replaced 1 occurrence (line 1). Edit 2 replaced 3 occurrences (lines 1, 2, 2).',
    snippet: '1\tlet $& = 2;\n2\t$& += $&;',
  });
});

it('changes no line of a sub-event that only looks like the one that is meant', async () => {
  const project = await makeLevel(
    'group "G":\n  if Not(Collision(Hero, Coin)):\n    SetX(Hero, =, 1)\n    always:\n      SetX(Hero, =, 1)',
  );
  const before = readLevel(project);
  const edit = (old_string: string) => ({
    ...at(entire, 'event-0.0'),
    edits: [{ old_string, new_string: old_string.replace('1', '2') }],
  });
  expect((await writeEvents(project, edit('    SetX(Hero, =, 1)'))).message).toContain(
    'can mean line 4, or with the indentation of the whole sheet line(s) 2',
  );
  expect(readLevel(project)).toBe(before);
  // With the following `always:` included, a single place is left that fits, and the indentation
  // of the sheet is accepted again.
  await writeEvents(project, edit('    SetX(Hero, =, 1)\n    always:'));
  expect(readLevel(project)).toBe(before.replace('1', '2'));
});

it('writes the events of a function, where only child objects get variables', async () => {
  const project = buildRichProject();
  const [extension] = project.extensions;
  // Calls the tool directly to choose the scope and the function, which here belong to an
  // extension instead of the level.
  const write = (scope: object, function_name: string, event_script: string) =>
    callTool(project, 'generate_events', {
      scope: { extension_name: extension!.name, ...scope },
      function_name,
      extension_names_list: '',
      event_batches: [{ event_script }],
    });
  const object = extension!.objects.getAt(0);
  const [objectFunction] = object.eventsFunctions.functions;
  const scope = { type: 'custom_object', custom_object_name: object.name };
  const set = (name: string) =>
    `always:\n  SetNumberObjectVariable(${name}, Torn, =, 1)\n  SetNumberVariable(Storms, +, 1)`;
  // The extension can't be written to until its `originName` is cleared, and the same script is
  // accepted further down. The refusal therefore depends on where the extension comes from and not
  // on the events.
  expect((await write(scope, objectFunction!.name, set('Sail'))).message).toContain('read-only');
  extension!.originName = '';
  objectFunction!.parameters.addNewParameter('Other').setType('objectList');
  // A parameter stands for any object, whose variables are unknown here.
  expect(await write(scope, objectFunction!.name, set('Other'))).toMatchObject({ success: true });
  expect(JSON.stringify(object.defaultVariant.save())).not.toContain('Torn');
  expect(await write(scope, objectFunction!.name, set('Sail'))).toMatchObject({ success: true });
  expect(toEventScript(objectFunction!.events)).toContain('Torn');
  expect(extension!.sceneVariables.has('Storms')).toBe(true);
  // Each variant has its own list of objects. A variable declared in the default variant alone
  // would be missing when the function runs on another one, so Torn must reach them all.
  for (const { objects } of [object.defaultVariant, ...object.variants.variants])
    expect(objects.getObject('Sail').variables.has('Torn')).toBe(true);
});

describe('with a remote service', () => {
  // `overrides` replaces parts of the tool's environment. The cases use it to answer in place of
  // the service, or to change the project while the tool waits for an answer.
  const call = (project: Project, batch: EventBatch, overrides: Parameters<typeof callTool>[3]) =>
    callTool(
      project,
      'generate_events',
      { scope: levelScope, extension_names_list: '', event_batches: [batch] },
      overrides,
    );

  // Changes the event in place, so it stays the same object at the same position. Comparing
  // objects would miss this, only a comparison of the content finds it. `remove` is the opposite
  // case: contents stay the same but the events after it move up.
  const rewrite = (list: EventsList) => vn.asCommentEvent(list.getEventAt(0)).setComment('mine');
  const remove = (list: EventsList) => list.removeEventAt(0);
  // In the second case removing a turns event-1 from b into G, so inserting before event-1 would
  // hit the wrong place. In the last one the group itself is unchanged, but deleting it would take
  // along the comment that the user has rewritten inside it.
  it.each<[EventBatch, (list: EventsList) => void, string]>([
    [at(keep, 'event-0', 'comment "x"'), rewrite, 'mine b G[c]'],
    [at('insert_before_event', 'event-1', 'comment "x"'), remove, 'b G[c]'],
    [at('delete', 'event-0, event-1'), remove, 'b G[c]'],
    [at('delete', 'G'), (list) => rewrite(list.getEventAt(2).subEvents), 'a b G[mine]'],
  ])('keeps what the user did in the meantime: %j', async (batch, change, expected) => {
    const project = await makeLevel('comment "a"\ncomment "b"\ngroup "G":\n  comment "c"');
    const result = await call(project, batch, {
      async generateEvents(request) {
        // Gets a genuine answer for the old sheet first and then changes the project, as if the
        // user had been working during the wait. The tool sees the change after its `await`.
        const answer = await makeToolEnvironment(project).generateEvents(request);
        change(project.getLayout('Level').events);
        return answer;
      },
    });
    expect(result.message).toContain('changed while the events were being generated');
    expect(outline(project)).toBe(expected);
  });

  // With a description in place of batches, the service picks the target, and the tool has no
  // source from the request to compare. After a is removed, event-1 is c and no longer b, so the
  // deletion is refused. The second call starts from the sheet as it now is, where event-1 rightly
  // means c, and leaves b.
  it('changes no event that has taken the place of the one that the service chose', async () => {
    const project = await makeLevel('comment "a"\ncomment "b"\ncomment "c"');
    const changes = [{ operationName: 'delete_event', operationTargetEvent: 'event-1' }];
    const aiGeneratedEvent = { id: 'id', status: 'ready', resultMessage: '', changes } as const;
    const write = (meanwhile = () => {}) =>
      callTool(
        project,
        'generate_events',
        { scope: levelScope, extension_names_list: '', events_description: 'Remove b' },
        {
          relatedAiRequestId: 'request',
          async generateEvents() {
            meanwhile();
            return { generationCompleted: true, aiGeneratedEvent };
          },
        },
      );
    const { message } = await write(() => remove(project.getLayout('Level').events));
    expect(message).toContain('("event-1") changed while the events were being generated');
    expect(outline(project)).toBe('b c');
    expect(await write()).toMatchObject({ success: true });
    expect(outline(project)).toBe('b');
  });

  // The third column tells which comment the user rewrites: 0 for the first event, 1 for the one
  // inside G. A change of G's child blocks the relation that drops sub-events but not the one that
  // keeps them, and an insertion next to a rewritten event is fine, since it overwrites nothing.
  it.each([
    ['delete_event', 'event-0', 0, false],
    ['delete_event', 'event-1', 0, true],
    [entire, 'earlier', 0, true],
    [entire, 'event-1', 1, false],
    [keep, 'event-1', 1, true],
    ['insert_after_event', 'event-0', 0, true],
  ] as const)(
    'overwrites nothing that the user has just written: %s of %s',
    async (name, target, rewritten, isApplied) => {
      const project = await makeLevel('comment "a"\ngroup "G":\n  comment "c"');
      const { events } = project.getLayout('Level');
      // Lets the service name G by the id of an earlier generation in place of its position.
      events.getEventAt(1).setAiGeneratedEventId('earlier');
      const generatedEvents = '[{"type":"BuiltinCommonInstructions::Group","name":"New"}]';
      const changes = [{ operationName: name, operationTargetEvent: target, generatedEvents }];
      const aiGeneratedEvent = { id: 'id', status: 'ready', resultMessage: '', changes };
      const args = { scope: levelScope, extension_names_list: '', events_description: 'Tidy up' };
      const { success } = await callTool(project, 'generate_events', args, {
        relatedAiRequestId: 'request',
        async generateEvents() {
          rewrite(rewritten === 0 ? events : events.getEventAt(1).subEvents);
          return { generationCompleted: true, aiGeneratedEvent };
        },
      });
      expect(success).toBe(isApplied);
      // Holds in either outcome: the user's text is still there whether the answer was applied or
      // refused.
      expect(outline(project)).toContain('mine');
    },
  );

  const comment = '[{"type":"BuiltinCommonInstructions::Comment"}]';
  // An answer from the service may be malformed in ways that a checked script can't be: no events
  // to insert, a path that doesn't exist or can't be parsed, or broken JSON. The name
  // `constructor` is a trap for lookups in a plain object, which would find an inherited property
  // for it.
  it.each<[GeneratedChange, string]>([
    [
      { operationName: entire, operationTargetEvent: 'event-0', generatedEvents: '[]' },
      'no events to insert',
    ],
    [
      { operationName: keep, operationTargetEvent: 'event-0', generatedEvents: comment },
      'cannot hold the existing sub-events',
    ],
    [{ operationName: 'delete_event', operationTargetEvent: 'event-3' }, 'Max allowed for access: 0'],
    [{ operationName: 'delete_event', operationTargetEvent: 'event-1..2' }, 'could not parse as path'],
    [{ operationName: 'insert_at_end', generatedEvents: '[' }, 'Error processing event change'],
    [{ operationName: 'constructor', operationTargetEvent: 'event-0' }, 'Unknown operationName'],
  ])('loses nothing to the answer %j', async (change, expected) => {
    const project = await makeLevel('group "G":\n  comment "a"');
    const aiGeneratedEvent = { id: 'id', status: 'ready', resultMessage: '', changes: [change] };
    // The batch asks to delete G, but the canned answer ignores it, so what is tested is the
    // change in the answer. With no operation applied the result is a failure that lists the
    // `errors`.
    const { errors } = await call(project, at('delete', 'G'), {
      generateEvents: async () => ({ generationCompleted: true, aiGeneratedEvent }),
    });
    expect(errors.join()).toContain(expected);
    expect(outline(project)).toBe('G[a]');
  });
});
