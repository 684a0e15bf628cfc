/*
 * Builds one game in which each case is a scene, plays the scenes in a browser and compares
 * variables, pixels and messages with what the case expects. `writeEvents` turns a case into
 * events that store each asked value in a variable, `playCases` exports the project once before
 * the tests, and each test then plays its own scene by title. The tests share that one game and
 * its growing list of messages. Extensions have to be loaded before the events that use them are
 * written, because both work on the global `vn`.
 */
import { createCoreLibrary } from '@core/initialize';
import type { JsonRecord } from '@core/serialization/json';
import { declareExtensions } from '@core/testing/declareExtensions';
import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { action, always, condition, otherwise, when } from '@core/testing/writeEvents';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { JsExtension } from '../Extensions/JsExtension';
import { getColors } from './getColors';

// Runs on import, since `loadExtensions` and `playCases` both read this global.
globalThis.vn = createCoreLibrary();

/** To call before events are written that use the extensions. */
export function loadExtensions(...modules: JsExtension[]): void {
  for (const module of modules) vn.loadExtension((text) => text, vn, vn.JsPlatform.get(), module);
}

export interface PlayedCase {
  /**
   * Also the name of the case's scene, by which the test asks for it, so it must differ between
   * cases and from "Start".
   */
  title: string;
  /** Replaces parts of the common scene. */
  scene?: JsonRecord;
  /** By the frame in which they run, from 1. A frame lasts a 60th of a second. */
  actions?: Record<number, JsonRecord[]>;
  /**
   * Runs after `Frame` has been raised and before the `actions` of the same frame.
   */
  everyFrame?: JsonRecord[];
  frames: number;
  /** Expressions or conditions, as the events of the last frame see them. Numbers may be matchers. */
  values?: [JsonRecord | string, unknown][];
  /** Red, green and blue at points of the last frame, each within 12. */
  colors?: [x: number, y: number, color: [number, number, number]][];
}

/** An image of one color, 40 pixels wide and high. */
export const plainImage = (name: string, color: string): JsonRecord => ({
  kind: 'image',
  name,
  file: drawing(40, 40, `<rect width="40" height="40" fill="${color}"/>`),
});

export const sprite = (name: string, image: string, ...behaviors: JsonRecord[]): JsonRecord => ({
  name,
  type: 'Sprite',
  animations: [{ directions: [{ sprites: [{ image }] }] }],
  behaviors,
});

/**
 * The order matters. `Frame` goes up first, so the first frame counts as 1, and the values come
 * last, so they see what the actions of the same frame have changed.
 */
function writeEvents({ actions = {}, everyFrame = [], values = [] }: PlayedCase): JsonRecord[] {
  return [
    always(action('SetNumberVariable', 'Frame', '+', '1'), ...everyFrame),
    ...Object.entries(actions).map(([frame, list]) =>
      when([condition('NumberVariable', 'Frame', '=', frame)], list),
    ),
    ...values.flatMap(([asked, expected], index): JsonRecord[] => {
      // For the first value, `set('Number', '=', 'Player.X()')` writes the action
      // `SetNumberVariable` on `Value0`.
      const set = (type: string, ...value: string[]) =>
        action(`Set${type}Variable`, `Value${index}`, ...value);
      // A string is an expression, stored as text if text is expected. Anything else, a matcher
      // included, makes it a number, which agrees with the variable types declared in `playCases`.
      if (typeof asked === 'string')
        return [always(set(typeof expected === 'string' ? 'String' : 'Number', '=', asked))];
      // Both outcomes are written, because a condition that was true in an earlier frame would
      // otherwise leave its True behind.
      return [when([asked], [set('Boolean', 'True')]), otherwise([], [set('Boolean', 'False')])];
    }),
  ];
}

/** Exports one game of 800 by 600 with a black scene for each case, and makes each a test. */
export function playCases(
  common: { resources?: JsonRecord[]; extensions?: JsonRecord[]; scene: JsonRecord },
  cases: PlayedCase[],
): void {
  let game: PlayedGame;
  beforeAll(async () => {
    const project = vn.ProjectHelper.createNewVNRTProject();
    // Later spreads win: a case's scene replaces the common one, which replaces the black
    // defaults. Variables and events follow both, so a scene can't drop the ones the test relies
    // on.
    const layouts = cases.map((played) => ({
      name: played.title,
      ...{ r: 0, v: 0, b: 0, layers: [{ name: '' }], ...common.scene, ...played.scene },
      variables: [
        ...['Frame', 'Score'].map((name) => ({ name, type: 'number', value: 0 })),
        ...(played.values ?? []).map(([, value], index) => ({
          name: `Value${index}`,
          type: typeof value === 'object' ? 'number' : typeof value,
        })),
      ],
      events: writeEvents(played),
    }));
    project.load({
      properties: { windowWidth: 800, windowHeight: 600 },
      resources: { resources: common.resources ?? [] },
      eventsFunctionsExtensions: common.extensions ?? [],
      layouts: [{ name: 'Start' }, ...layouts],
    });
    declareExtensions(project);
    // A misspelled instruction would silently do nothing.
    expect(findProjectDiagnosticErrors(project)).toEqual([]);
    game = await playProject(project);
  });
  // If the setup failed there is no game to close, but the browser still has to be.
  afterAll(async () => {
    await game?.close();
    await closeBrowser();
  });

  test.each(cases)('$title', async ({ title, frames, values = [], colors = [] }) => {
    // Earlier cases have left their messages in the same list, so this one's start at this index.
    const knownMessages = game.messages.length;
    const seen = await game.playScene(
      title,
      frames,
      values.map((_, index) => `Value${index}`),
    );
    // The variables are compared by position, in the order they were asked for. Numbers may be off
    // by less than 0.005, so 3.004 passes for 3.
    expect(Object.values(seen)).toEqual(
      values.map(([, value]) => (typeof value === 'number' ? expect.closeTo(value, 2) : value)),
    );
    if (colors.length > 0) {
      // Not awaited yet: the reading is started first, then the frame below is drawn, and waiting
      // here would hold that frame back.
      const shown = getColors(
        game,
        colors.map(([x, y]) => [x, y]),
      );
      await game.page.evaluate('gamePage.runFrame(0, true)');
      const snapped = (await shown).map((hex, point) =>
        colors[point]![2].map((expected, part) => {
          // For green, `part` is 1 and the slice takes characters 3 and 4: "#ff8040" gives "80",
          // which is 128.
          const value = Number.parseInt(hex.slice(1 + part * 2, 3 + part * 2), 16);
          // A close part becomes the expected number, so a failure shows just the parts that are
          // off. With 250 expected, 240 turns into 250 but 230 stays.
          return Math.abs(value - expected) <= 12 ? expected : value;
        }),
      );
      expect(snapped).toEqual(colors.map(([, , color]) => color));
    }
    expect(
      game.messages.slice(knownMessages).filter((message) => !/GL Driver Message/.test(message)),
    ).toEqual([]);
  });
}
