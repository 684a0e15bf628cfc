import { createHash } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import { patience } from '@core/testing/launchBrowser';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Agent } from './connectAgent';
import type { Visit } from './visitEditors';

interface Control {
  kind: 'button' | 'row' | 'field' | 'list';
  label: string;
  x: number;
  y: number;
}

/** What would end the walk, or leave the editor. */
const avoided =
  /preview|\bplay\b|\brun\b|debugg|share|publish|export|exit|quit(?! tutorial)|close (project|kelvaro)|save (project )?as|open(\.\.\.| project($|ctrl)| my profile| recent| file)|(open|show)\b.*folder|new window|create (a )?(new )?(game|project)|full ?screen|reload|developer|\bhelp\b|documentation|read the doc|(?<!quit )tutorial|edit with|create with|\bhome\b|guide|preferences|language|agent|claude|connect|\bCLI\b|^file$/i;

/** On the screens of services, what would end the account or wait for a browser. */
const avoidedOnScreens = /(sign|log) ?out|delete.*account|\blink\b|website|learn more|continue with/i;

const texts = ['', 'a', 'Crab', 'Shore', 'New name', '0', '-1', '12.5', '1e999', '"x', 'é ß/..', '__proto__'];
/** What the assistants and the model of the local services do something with. */
const requests = [
  'Add a boss scene',
  'Make a plan',
  'Explore it',
  'Do something wrong',
  'fail model-timeout',
];
const keys = [
  'Delete',
  'Control+y',
  'Control+c',
  'Control+v',
  'Control+x',
  'Control+d',
  'Control+a',
  'F2',
  'Enter',
  'ArrowDown',
  'ArrowRight',
  'Tab',
];

/** Runs in the page: the controls that a pointer can reach now. */
function findControls(layers: string[]): { controls: Control[]; layer: number } {
  const kinds: [Control['kind'], string][] = [
    [
      'button',
      'button, [role="button"], [role="menuitem"], [role="option"], [type="checkbox"], [type="radio"], [type="color"]',
    ],
    ['list', 'select'],
    ['field', 'input, textarea'],
    [
      'row',
      '[role="treeitem"], [role="tab"], [role="row"], [role="listitem"], .event-row, .instruction, .instruction-parameter, canvas',
    ],
  ];
  const controls = [
    ...document.querySelectorAll<HTMLElement>(kinds.map(([, selector]) => selector).join()),
  ].flatMap((element) => {
    const kind = kinds.find(([, selector]) => element.matches(selector))![0];
    const box = element.getBoundingClientRect();
    if (!box.width || element.matches(':disabled')) return [];
    // A canvas is large, and has things all over it.
    const places = element.matches('canvas') ? [0.1, 0.3, 0.5, 0.7, 0.9] : [0.5];
    const name =
      element.ariaLabel ||
      element.title ||
      element.textContent.slice(0, 50) ||
      element.getAttribute('placeholder') ||
      element.id.replace(/\d+/g, '') ||
      element.tagName;
    return places.flatMap((down) =>
      places.flatMap((across) => {
        const [x, y] = [box.x + box.width * across, box.y + box.height * down];
        const under = document.elementFromPoint(x, y);
        const isReachable =
          under && (element.contains(under) || (under.contains(element) && under.childElementCount <= 3));
        return isReachable
          ? [{ kind, label: places.length > 1 ? `${name} at ${across}, ${down}` : name, x, y }]
          : [];
      }),
    );
  });
  const layer = layers.findIndex((selector) =>
    [...document.querySelectorAll(selector)].some((element) => element.checkVisibility()),
  );
  return { controls, layer };
}

type Move = keyof RandomWalk['moves'];
type MoveWeights = Partial<Record<Move, number>>;

/** What a move is made on. Without such a control, the walk makes another. */
const kindsOfMoves: Partial<Record<Move, Control['kind']>> = {
  press: 'button',
  select: 'row',
  open: 'row',
  openMenu: 'row',
  drag: 'row',
  type: 'field',
  choose: 'list',
};

/** What to do while something is open over the editors, the uppermost first. */
const movesOfLayers: [selector: string, MoveWeights][] = [
  ['[role="menu"]', { press: 9, escape: 1 }],
  ['.MuiPopover-root', { press: 4, select: 2, type: 3, choose: 1, escape: 2 }],
  [
    '.MuiDialog-root',
    {
      press: 12,
      select: 4,
      openMenu: 2,
      type: 6,
      choose: 3,
      drag: 2,
      key: 2,
      escape: 1,
      apply: 2,
      callTool: 1,
    },
  ],
  ['[data-open="true"]', { select: 3, open: 3, openMenu: 3, press: 1, type: 1, drag: 1, key: 1, escape: 2 }],
  // On the home page.
  ['#main-toolbar-save-button', { openManager: 1, runCommand: 2 }],
];

const movesOfEditors: MoveWeights = {
  press: 8,
  select: 8,
  open: 6,
  openMenu: 5,
  type: 3,
  choose: 1,
  drag: 4,
  key: 6,
  undo: 3,
  undoAndRedo: 1,
  openManager: 1,
  runCommand: 5,
  popOut: 1,
  callTool: 2,
};

/** With services, there is more to do on the home page. */
const movesOfScreens: MoveWeights = {
  press: 12,
  select: 4,
  type: 4,
  choose: 2,
  openMenu: 1,
  openScreen: 3,
  openManager: 1,
};

/** To search for new faults: `KELVARO_WALKS=100-199 npm test -- randomWalk`. */
export function getSeeds(count: number): number[] {
  const [first = 1, last = first] = (process.env['KELVARO_WALKS'] ?? `1-${count}`).split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}

/** Uses the editor at random, as a restless user and an agent would. */
export class RandomWalk {
  /** What it has done, to repeat it by hand. */
  readonly log: string[] = [];
  private draws = 0;
  private controls: Control[] = [];
  private readonly uses = new Map<string, number>();

  constructor(
    private readonly seed: number,
    private readonly window: Page,
    private readonly agent: Agent,
    private readonly getPages: () => Page[],
    private readonly readSaved: () => unknown,
    /** Screens of services that it visits, too. */
    private readonly screens: readonly Visit[] = [],
  ) {}

  /** The main window, and the editors that have one of their own. */
  private getWindows(): Page[] {
    const isPopOut = (page: Page) => page !== this.window && page.url().includes('about:blank');
    return [this.window, ...this.getPages().filter(isPopOut)];
  }

  /**
   * Takes the item whose name hashes highest. Unlike a random index, this mostly stays the same when an unrelated item
   * comes or goes, so a seed repeats its walk even if something loads later.
   */
  private pick<Item>(items: readonly Item[], getName: (item: Item) => string = String): Item | undefined {
    const salt = `${this.seed} ${this.log.length} ${this.draws++}`;
    const hash = (item: Item) =>
      createHash('md5')
        .update(`${salt} ${getName(item)}`)
        .digest()
        .readUInt32BE();
    const highest = Math.max(...items.map(hash));
    const best = items.filter((item) => hash(item) === highest);
    return best[createHash('md5').update(salt).digest().readUInt32BE() % best.length];
  }

  async step(): Promise<void> {
    this.draws = 0;
    const page = this.pick(
      this.getWindows().map((each, index) => ({ each, index })),
      ({ index }) => String(index),
    )!.each;
    try {
      // A click on a page that was changing can have opened it. Another project would end the walk.
      if (this.screens.length === 0 && (await this.window.locator('#project-pre-creation-dialog').count()))
        await this.closeDialogs();
      const layer = await this.lookAround(page);
      const kinds = new Set(this.controls.map(({ kind }) => kind));
      const weights = this.getWeights(layer);
      const moves = (Object.keys(weights) as Move[]).filter((move) => {
        const kind = kindsOfMoves[move];
        return !kind || kinds.has(kind);
      });
      const copies = moves.flatMap((move) =>
        Array.from({ length: weights[move]! }, (_, copy) => ({ move, copy })),
      );
      const { move } = this.pick(copies, ({ move, copy }) => `${move} ${copy}`)!;
      this.log.push(`${move} ${(await this.moves[move](page)) ?? ''}`);
      await this.settle(page);
    } catch (error) {
      // The move has closed a window of its own.
      if (page === this.window || !page.isClosed()) throw error;
    }
  }

  private getWeights(layer: number): MoveWeights {
    const weights = movesOfLayers[layer]?.[1] ?? movesOfEditors;
    if (this.screens.length === 0) return weights;
    if (layer === movesOfLayers.length - 1) return movesOfScreens;
    return layer < 0 ? { ...weights, openScreen: 40 } : weights;
  }

  /** Lets the page render, and do what it has postponed. */
  private async settle(page: Page): Promise<void> {
    await page.evaluate(
      () =>
        new Promise<unknown>((done) =>
          requestAnimationFrame(() => requestIdleCallback(done, { timeout: 100 })),
        ),
    );
  }

  /** Closes the project manager and menus, and cancels open dialogs: a project isn't saved while they hold changes. */
  async closeDialogs(): Promise<void> {
    for (const page of this.getWindows()) {
      const dialogs = page
        .locator('.MuiDialog-root, .MuiPopover-root, [role="menu"], [data-open="true"]')
        .filter({ visible: true });
      const cancel = dialogs.last().getByRole('button', { name: /^(Cancel|Close|Back$)/ });
      let attempts = 0;
      await expect
        .poll(
          async () => {
            // Now and then Escape instead: what Cancel asks may be answered by going back to the dialog.
            const shouldEscape =
              ++attempts % 4 === 0 || (await page.getByRole('menu').count()) || !(await cancel.count());
            if (shouldEscape) await page.keyboard.press('Escape');
            else
              await cancel
                .last()
                .evaluate((button: HTMLElement) => button.click(), undefined, { timeout: 1000 });
            return dialogs.allTextContents();
          },
          { message: this.log.slice(-15).join('\n') },
        )
        .toEqual([]);
    }
  }

  /** Finds the controls, and returns the number of the layer they are in. */
  private async lookAround(page: Page): Promise<number> {
    const selectors = movesOfLayers.map(([selector]) => selector);
    let layer = -1;
    await expect
      .poll(
        async () => {
          const found = await page.evaluate(findControls, selectors);
          layer = found.layer;
          this.controls = [...found.controls, ...(await this.findPanelControls(page))].filter(
            ({ label }) => !avoided.test(label) && !(this.screens.length > 0 && avoidedOnScreens.test(label)),
          );
          // It may be in a menu whose entries are all avoided.
          if (this.controls.length === 0) await page.keyboard.press('Escape');
          return this.controls.length;
        },
        { message: `Something covers all controls:\n${this.log.join('\n')}` },
      )
      .toBeGreaterThan(0);
    return layer;
  }

  /** The controls of the creator panel, which is a page in the page. */
  private async findPanelControls(page: Page): Promise<Control[]> {
    const frame = page.frames().find((each) => each.url().includes('/creator/'));
    if (!frame) return [];
    try {
      const box = await (await frame.frameElement()).boundingBox();
      if (!box) return [];
      const { controls } = await frame.evaluate(findControls, []);
      return controls.map((control) => ({ ...control, x: control.x + box.x, y: control.y + box.y }));
    } catch {
      // It is closing.
      return [];
    }
  }

  /** Prefers what it has used least: new parts of the program to those that are always there, like "Cancel". */
  private async onControl(kind: Control['kind'], use: (x: number, y: number) => Promise<unknown>) {
    const ofKind = this.controls.filter((control) => control.kind === kind);
    const getUses = ({ label }: Control) => this.uses.get(label) ?? 0;
    const least = Math.min(...ofKind.map(getUses));
    const control = this.pick(
      this.pick([0, 1, 2]) ? ofKind.filter((each) => getUses(each) === least) : ofKind,
      ({ label }) => label,
    );
    if (!control) return undefined;
    this.uses.set(control.label, getUses(control) + 1);
    await use(control.x, control.y);
    return control.label;
  }

  /**
   * Returns what undoing and redoing must restore: not what is folded, since both unfold what they change, and not the ids
   * that a dialog has given to variables.
   */
  private async save(): Promise<unknown> {
    const { isError } = await this.agent.tryCall('save_project');
    return isError
      ? undefined
      : JSON.parse(
          JSON.stringify(this.readSaved(), (key, value) =>
            ['folded', 'editorSettings', 'persistentUuid'].includes(key) ? undefined : value,
          ),
        );
  }

  readonly moves = {
    press: (page: Page) => this.onControl('button', (x, y) => page.mouse.click(x, y)),
    select: (page: Page) => this.onControl('row', (x, y) => page.mouse.click(x, y)),
    open: (page: Page) => this.onControl('row', (x, y) => page.mouse.dblclick(x, y)),
    openMenu: (page: Page) => this.onControl('row', (x, y) => page.mouse.click(x, y, { button: 'right' })),
    /** Opens a screen, if its service lets it. */
    openScreen: async () => {
      const screen = this.pick(this.screens, ({ name }) => name);
      if (!screen) return undefined;
      await this.closeDialogs();
      this.window.setDefaultTimeout(3000);
      const isOpen = await screen.open(this.window).then(
        () => true,
        () => false,
      );
      this.window.setDefaultTimeout(patience);
      return isOpen ? screen.name : `${screen.name} in vain`;
    },
    openManager: async () => {
      // When this walks in another window, an open menu can cover the button.
      if ((await this.window.getByRole('menu').count()) === 0)
        await this.window.locator('#main-toolbar-project-manager-button').dispatchEvent('click');
    },
    /** Chooses a command in the palette, and one of its options. */
    runCommand: async () => {
      const chosen: string[] = [];
      const options = this.window.getByRole('dialog', { name: 'command-palette' }).getByRole('option');
      await this.window.keyboard.press('Control+P');
      // A text field may have kept the keys, and most commands have no options.
      for (const _level of ['command', 'option']) {
        await this.settle(this.window);
        const text = this.pick((await options.allTextContents()).filter((each) => !avoided.test(each)));
        if (text === undefined) break;
        chosen.push(text);
        await options.evaluateAll(
          (elements, text) =>
            (elements.find(({ textContent }) => textContent === text) as HTMLElement | undefined)?.click(),
          text,
        );
      }
      return chosen.join(', ');
    },
    /** Pops the current tab out, or closes the window of one that is. */
    popOut: async (page: Page) => {
      if (page !== this.window) return page.evaluate(() => window.close());
      const [tab] = await page.locator('[role="tab"][data-active]').evaluateAll((tabs) =>
        tabs.map((tab) => {
          const { x, y } = tab.getBoundingClientRect();
          return { x, y, name: tab.textContent };
        }),
      );
      if (!tab) return undefined;
      await page.mouse.click(tab.x + 20, tab.y + 10, { button: 'right' });
      await this.settle(page);
      await page
        .getByRole('menuitem', { name: 'Pop out', disabled: false })
        .evaluateAll((entries) => (entries[0] as HTMLElement | undefined)?.click());
      return tab.name;
    },
    escape: (page: Page) => page.keyboard.press('Escape'),
    apply: (page: Page) => page.keyboard.press('Control+Enter'),
    undo: (page: Page) => page.keyboard.press('Control+z'),
    undoAndRedo: async (page: Page) => {
      const before = await this.save();
      await page.keyboard.press('Control+z');
      const undone = await this.save();
      await page.keyboard.press('Control+y');
      const redone = await this.save();
      if (!before || !undone || !redone || isDeepStrictEqual(before, undone)) return '';
      expect(redone, this.log.join('\n')).toEqual(before);
      return 'a change';
    },
    key: async (page: Page) => {
      const key = this.pick(keys.map((each, index) => `${each} ${index}`))!.split(' ')[0]!;
      await page.keyboard.press(key);
      if (key === 'F2') await this.enterText(page);
      return key;
    },
    type: async (page: Page) => {
      let text = '';
      const field = await this.onControl('field', async (x, y) => {
        await page.mouse.click(x, y);
        await page.keyboard.press('Control+a');
        text = await this.enterText(page);
      });
      return `${field} ${text}`;
    },
    choose: (page: Page) =>
      this.onControl('list', (x, y) =>
        page.evaluate(
          ([x, y, draw]) => {
            const select = document.elementFromPoint(x, y)?.closest('select');
            if (!select) return;
            select.selectedIndex = draw % select.length;
            if (!select.selectedOptions[0]?.disabled)
              select.dispatchEvent(new Event('change', { bubbles: true }));
          },
          [x, y, this.pick([0, 1, 2, 3, 4, 5, 6])!] as const,
        ),
      ),
    drag: async (page: Page) => {
      const target = this.pick(
        this.controls.filter(({ kind }) => kind === 'row'),
        ({ label }) => label,
      );
      const dragged = await this.onControl('row', async (x, y) => {
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x - 14, y + 14, { steps: 2 });
        await page.mouse.move((target?.x ?? x) + 30, (target?.y ?? y) + 4, { steps: 2 });
        await page.mouse.up();
      });
      return `${dragged} to ${target?.label}`;
    },
    callTool: async () => {
      const scope = { type: 'scene', scene_name: this.pick(['Shore', 'Menu']) };
      const object_name = this.pick(['Crab', 'Gull', 'Boat', 'Keeper', 'Animals']);
      const [name, args] = this.pick(
        [
          ['create_or_replace_object', { scope, object_name, object_type: 'Sprite' }],
          ['change_object_properties_effects', { scope, object_name, delete_this_object: true }],
          [
            'change_object_properties_effects',
            { scope, object_name, changed_properties: [{ property_name: 'name', new_value: 'Keeper' }] },
          ],
          ['add_behavior', { scope, object_name, behavior_type: 'Harbor::Floating' }],
          [
            'change_scene_properties_layers_effects_groups',
            { scope, changed_layers: [{ layer_name: 'Sky', delete_this_layer: true }] },
          ],
          [
            'change_scene_properties_layers_effects_groups',
            { scope: { ...scope, scene_name: 'Menu' }, delete_this_scene: true },
          ],
          ['create_scene', { scene_name: scope.scene_name }],
          [
            'generate_events',
            { scope, extension_names_list: '', event_batches: [{ event_script: 'comment "Hello"' }] },
          ],
          [
            'generate_events',
            {
              scope,
              extension_names_list: '',
              event_batches: [{ placement_relation: 'delete', placement_target_event_id: 'event-0' }],
            },
          ],
        ] as const,
        (call) => JSON.stringify(call),
      )!;
      // A refusal is an answer too.
      const { isError, message } = await this.agent.tryCall(name, args);
      return `${name} ${JSON.stringify(args)} ${isError ? `refused: ${message}` : ''}`;
    },
  };

  private async enterText(page: Page): Promise<string> {
    const text = this.pick(this.screens.length > 0 ? [...texts, ...requests] : texts)!;
    if (await page.evaluate(() => document.activeElement?.matches('input, textarea, iframe'))) {
      await page.keyboard.press('Backspace');
      await page.keyboard.insertText(text);
      await page.keyboard.press('Enter');
    }
    return text;
  }
}
