/*
 * Checks that events survive the way into EventScript and back. Events from templates and built
 * projects are written as text, compiled, and compared both as saved content and as text; the same
 * text also goes through the `generate_events` tool. A script with many forms pins the exact
 * spelling, and randomly changed or absurd scripts must either be accepted or be refused with an
 * error that names a line. `getContent` and `compile` serve the comparisons, and `getContent`
 * decides which differences are allowed.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { walkProject } from '@core/events/walkEvents';
import type { EventsList, Project } from '@core/library';
import { declareExtensions } from '@core/testing/declareExtensions';
import { buildRichProject } from '@core/testing/richProject';
import { buildProjectWithUses } from '@core/testing/richUses';
import { describe, expect, it } from 'vitest';
import { callTool } from '../testing/callTool';
import { makeStageProject, readLevel, toEventScript, writeEvents } from '../testing/writeEvents';
import { buildEvents } from './compiler/buildEvents';
import { parseEventScript } from './compiler/parseEventScript';
import { noEventScriptFormMarker } from './writeEventScript';

/**
 * Read while the tests are being collected, since the names make up the test cases. The path is
 * relative, so the tests must run from the folder that contains `app`.
 */
const templates = readdirSync('app/www/templates');

function loadTemplate(slug: string): Project {
  const project = new vn.Project();
  project.load(JSON.parse(readFileSync(`app/www/templates/${slug}/${slug}.json`, 'utf8')));
  return project;
}

/**
 * Keys that `getContent` drops at any depth. A key added here is no longer compared at all, so a
 * loss of its value would go unnoticed.
 */
const unwrittenKeys =
  /^(folded|\w+Color|useStrict|eventsSheetExpanded|persistentUuid|aiGeneratedEventId|scrollTop|cursor\w+)$/;

/**
 * The saved events, without what the text can't express: looks, empty arguments at the end, unknown events, and where
 * the index of a loop is declared.
 */
const getContent = (events: EventsList): unknown =>
  JSON.parse(JSON.stringify(events.save()), (key, value) => {
    // Takes the index out of the declared variables, and turns a missing list into an empty one,
    // so that a declared and an undeclared index compare as equal. `loopIndexVariable` itself is
    // still compared.
    if (value?.loopIndexVariable) {
      const variables = value.variables?.filter(
        ({ name }: { name: string }) => name !== value.loopIndexVariable,
      );
      return { ...value, variables: variables ?? [] };
    }
    // Joins the arguments with a null character, then cuts the empty ones and the empty texts `""`
    // off the end: ['x', '', '""'] becomes "x". The look-behind takes only a `""` that is a whole
    // argument, so `A + ""` stays as it is. Empty arguments in the middle also stay, since they
    // hold a position.
    if (key === 'parameters') return value.join('\0').replace(/(\0|(?<=^|\0)""(?=\0|$))*$/, '');
    // `type` may be something other than text, so `includes` is called only where it exists, and
    // such items are kept.
    if (Array.isArray(value))
      return value.filter((item) => !item?.type?.includes?.('::') || /^BuiltinCommon/.test(item.type));
    // Returning undefined from a reviver removes the key from the result.
    return unwrittenKeys.test(key) ? undefined : value;
  });

/**
 * Fails the calling test on any problem of the parser, so a script must be fully valid here. The
 * copy through JSON hands `load` plain data, as if it came from a file.
 */
function compile(script: string): EventsList {
  const { events, problems } = parseEventScript(script);
  expect(problems).toEqual([]);
  const list = new vn.EventsList();
  list.load(JSON.parse(JSON.stringify(buildEvents(events))));
  return list;
}

it.each<readonly [string, () => Project]>([
  ...templates.map((slug) => [slug, () => loadTemplate(slug)] as const),
  ['the rich project', buildRichProject],
  ['the project that names everything', buildProjectWithUses],
])('turns all events of %s into EventScript and back', (_, makeProject) => {
  const project = makeProject();
  declareExtensions(project);
  // Without this count, a walk that finds no sheet would pass with nothing compared.
  let sheetsCount = 0;
  walkProject(project, {
    sheet(events) {
      sheetsCount++;
      const script = toEventScript(events);
      const compiled = compile(script);
      expect(getContent(compiled)).toEqual(getContent(events));
      // Events without a form are written as comments, which don't compile to events, so the two
      // texts can be equal only when there are none.
      if (!script.includes(noEventScriptFormMarker)) expect(toEventScript(compiled)).toBe(script);
    },
  });
  expect(sheetsCount).toBeGreaterThan(0);
});

it.each(templates)('accepts the events of %s as new ones, and adds nothing for them', async (slug) => {
  const project = loadTemplate(slug);
  declareExtensions(project);
  const scopes = [
    ...project.layouts.map((sheet) => ({ sheet, scope: { type: 'scene', scene_name: sheet.name } })),
    ...project.externalEvents.map((sheet) => ({
      sheet,
      scope: { type: 'external_events', external_events_name: sheet.name },
    })),
  ];
  for (const { sheet, scope } of scopes.filter((each) => !each.sheet.events.isEmpty())) {
    const script = toEventScript(sheet.events);
    // The script has to be taken before this. The sheet is then empty, so what is compared at the
    // end comes from the tool alone.
    sheet.events.clear();
    const args = { scope, extension_names_list: '', event_batches: [{ event_script: script }] };
    const { message, generatedEventsErrorDiagnostics } = await callTool(project, 'generate_events', args);
    // Diagnostics come first, so that a failure displays them and not just a general message.
    expect(generatedEventsErrorDiagnostics ?? message).toBe('Modified or added event(s).');
    expect(toEventScript(sheet.events)).toBe(script);
  }
});

/**
 * Written exactly as the writer spells it, odd spaces included, because the test below compares
 * character by character. `String.raw` passes the backslashes on to the parser unchanged.
 */
const everyForm = String.raw`always:
  pass
disabled comment "Say \"hi\" # \\n\nnow"
link "A, (B)"
group "":
  if not once and not Or(A(), (B(1) and not C("a, b # c)", , [1, 2]))) and not (A() and B()) and not (A()):
    local structure Save = {"b":[1e+21,"\"x\": "],"2":{"__proto__":true},"1":{}}
    await Ext::Do it(x, "one\ntwo \\n")
    js(Hero) """
    if (a) {

      b("""); // # no comment
    }
    """
  else if not not A() and not not not A() and And() and Not() and Or():
    pass
  else:
    disabled js """
    """
while A() and B() index I if C():
  pass
while  index I:
  pass
repeat index times:
  pass
repeat 2  +  times times index index if once:
  pass
for each Coin order by Coin.X() - 1 desc limit 2 + 1 index N if A():
  pass
for each child in A["b c"] value value key key:
  pass`;

it('reads every form as it is written', () => {
  // Cuts off the two spaces and the id comment that the writer puts at the end of lines; the
  // script above has none.
  const withoutIds = (script: string) => script.replace(/ {2}# event-[\d.]+$/gm, '');
  const events = compile(everyForm);
  expect(withoutIds(toEventScript(events))).toBe(everyForm);
  expect(getContent(compile(toEventScript(events).replaceAll('\n', '\r\n')))).toEqual(getContent(events));
  // In the script, `\\n` is a backslash followed by an n, while `\n` is a line break.
  expect(vn.asCommentEvent(events.getEventAt(1)).getComment()).toBe('Say "hi" # \\n\nnow');
  // The group is event 3, and the `if` is its first sub-event. The `local` line is a declaration
  // and not an action, so action 0 is the `await` line.
  const action = events.getEventAt(3).getSubEvents().getEventAt(0).actions?.get(0);
  expect(action).toMatchObject({ awaited: true, parameters: ['x', '"one\ntwo \\\\n"'] });
});

describe('random text', () => {
  let seed = 1;
  // A fixed start value gives the same sequence in each run, so a failing round can be repeated.
  // The sequence is shared by all calls: one more call changes all the scripts after it. The
  // products stay far below 2^53 and are therefore exact.
  const random = (count: number) => {
    seed = (seed * 16807) % 2147483647;
    return seed % count;
  };
  const valid = [
    'group "A":\n  if Collision(Hero, Coin) and Or(once, not NumberVariable(Result, >, Hero.X())):\n    SetX(Hero, +, List[0])\n  else:\n    Delete(Things)',
    'for each child in Box value V key K index I:\n  local array L = [1,{"a":"b"}]\n  SetStringVariable(Log, +, K + "\\n")\n  repeat 2 times:\n    PlatformBehavior::SimulateJumpKey(Coin, Jumper)',
    'for each Coin order by Coin.Value desc limit 1:\n  SetNumberObjectVariable(Things, constructor, =, 1)\njs(Hero) """\nreturn;\n"""',
  ];
  // Words, runs of whitespace and single other characters. Adding the script with many forms
  // brings in keywords that the three valid ones lack.
  const tokens = [...valid, everyForm].join('\n').match(/\w+|\s+|./g)!;

  function mutate(script: string): string {
    const parts = script.match(/\w+|\s+|./g)!;
    // Makes one to four changes, each of which removes up to two parts and inserts up to two
    // tokens at the same place.
    for (let count = random(4); count >= 0; count--)
      parts.splice(
        random(parts.length),
        random(3),
        ...Array.from({ length: random(3) }, () => tokens[random(tokens.length)]!),
      );
    return parts.join('');
  }

  it('is refused with a line and changes nothing, or compiles to events that read back the same', async () => {
    const outcomes = { accepted: 0, refused: 0 };
    for (let round = 0; round < 1500; round++) {
      // A new project for each round, so that events accepted in one can't affect the next.
      const project = makeStageProject();
      const before = JSON.stringify(project.save());
      const script = mutate(valid[round % valid.length]!);
      const result = await writeEvents(project, { event_script: script });
      outcomes[result.success ? 'accepted' : 'refused']++;
      if (result.success) {
        const { events } = project.getLayout('Level');
        // The script serves as the message of the assertion, so a failure shows which text caused
        // it.
        expect(toEventScript(compile(readLevel(project))), script).toBe(toEventScript(events));
      } else {
        expect(result.generatedEventsErrorDiagnostics, script).toMatch(/^Line \d+: /);
        // A refusal must leave no trace: the whole saved project is compared, not only the events.
        expect(JSON.stringify(project.save())).toBe(before);
      }
      project.delete();
    }
    // Keeps the test meaningful: if nearly all scripts were refused, or nearly all accepted, one
    // of the two branches would hardly be tested.
    expect(Math.min(outcomes.accepted, outcomes.refused)).toBeGreaterThan(30);
  });

  // Deep nesting, very long words and great numbers of lines, which could exhaust the call stack
  // or take far too long. The expected result is an ordinary error with a line. Only the first 24
  // characters go into the test name.
  it.each(
    [
      `if ${'('.repeat(100_000)}`,
      `if ${'not '.repeat(100_000)}once:`,
      `if ${'Or('.repeat(5000)}${')'.repeat(5000)}:`,
      `always:\n  local array A = ${'['.repeat(50_000)}${']'.repeat(50_000)}`,
      `always:\n  SetX(Hero, =, ${'-'.repeat(100_000)}"")`,
      `always:\n  ${'A'.repeat(200_000)}()`,
      `always:\n  Delete(${'A'.repeat(200_000)})`,
      `js${' '.repeat(200_000)}x`,
      Array.from({ length: 1000 }, (_, depth) => `${' '.repeat(depth)}always:`).join('\n'),
      `always:${'\n  Nothing()'.repeat(20_000)}`,
    ].map((script) => [script.slice(0, 24), script]),
  )('survives the absurd %j', async (_, script) => {
    const result = await writeEvents(makeStageProject(), { event_script: script });
    expect(result.generatedEventsErrorDiagnostics).toMatch(/^Line \d+: /);
    // A message may quote the script, but not a name of 200,000 characters in full.
    expect(result.generatedEventsErrorDiagnostics.length).toBeLessThan(20_000);
  });
});
