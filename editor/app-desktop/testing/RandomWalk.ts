import { createHash } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Agent } from './connectAgent';

interface Control {
  label: string;
  x: number;
  y: number;
}

/** What would end the walk, or leave the editor. */
const avoided =
  /preview|play|\brun\b|debugg|share|publish|export|import|exit|quit|close project|save as|open\.\.\.|open recent|new window|create a (new )?game|full ?screen|reload|developer|help|documentation|read the doc|tutorial|folder|open file|edit with|create with|3D|home|guide|step|preferences|language|agent|claude|connection|^file$/i;

const texts = ['', 'a', 'Crab', 'Shore', 'New name', '0', '-1', '12.5', '1e999', '"x', 'é ß/..', '__proto__'];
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
function findControls(selector: string): Control[] {
  return [...document.querySelectorAll<HTMLElement>(selector)].flatMap((element) => {
    const box = element.getBoundingClientRect();
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
    const under = box.width > 0 && document.elementFromPoint(x, y);
    if (!under || !(element.contains(under) || under.contains(element)) || element.matches(':disabled'))
      return [];
    if (!element.contains(under) && under.childElementCount > 3) return [];
    const name =
      element.ariaLabel ||
      element.title ||
      element.textContent.slice(0, 50) ||
      element.getAttribute('placeholder');
    return [{ label: name || element.id.replace(/\d+/g, '') || element.tagName, x, y }];
  });
}

const rows =
  '[role="treeitem"], [role="tab"], .event-row, .instruction-parameter, [role="listitem"], #instances-editor-canvas';
const buttons = 'button, [role="button"], [role="menuitem"], [role="option"], input[type="checkbox"]';

type MoveWeights = Partial<Record<keyof RandomWalk['moves'], number>>;

/** What to do while something is open over the editors, the uppermost first. */
const movesOfLayers: [selector: string, MoveWeights][] = [
  ['[role="menu"]', { press: 5, escape: 1 }],
  ['.MuiPopover-root', { press: 3, type: 2, escape: 2 }],
  [
    '.MuiDialog-root',
    { press: 8, select: 2, openMenu: 1, type: 5, choose: 2, key: 2, escape: 2, apply: 2, callTool: 1 },
  ],
  ['[data-open="true"]', { select: 3, open: 3, openMenu: 3, press: 1, type: 1, drag: 1, key: 1, escape: 1 }],
  ['#main-toolbar-save-button', { openManager: 1 }],
];

const movesOfEditors: MoveWeights = {
  press: 6,
  select: 6,
  open: 3,
  openMenu: 5,
  type: 2,
  choose: 1,
  drag: 3,
  key: 6,
  undo: 3,
  openManager: 1,
  popOut: 1,
  callTool: 2,
};

/** Uses the editor at random, as a restless user and an agent would. */
export class RandomWalk {
  /** What it has done, to repeat it by hand. */
  readonly log: string[] = [];
  private draws = 0;
  private vainPresses = 0;

  constructor(
    private readonly seed: number,
    private readonly window: Page,
    private readonly agent: Agent,
    private readonly getWindows: () => Page[],
  ) {}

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
      [this.window, ...this.getWindows()].map((each, index) => ({ each, index })),
      ({ index }) => String(index),
    )!.each;
    let moves: MoveWeights = movesOfEditors;
    for (const [selector, weights] of movesOfLayers)
      if (await page.locator(selector).filter({ visible: true }).count()) {
        moves = weights;
        break;
      }
    const weighted = Object.entries(moves).flatMap(([name, weight]) =>
      Array.from({ length: weight }, (_, copy) => `${name} ${copy}`),
    );
    const name = this.pick(weighted)!.split(' ')[0] as keyof RandomWalk['moves'];
    try {
      this.log.push(`${name} ${(await this.moves[name](page)) ?? ''}`);
      await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 60))));
    } catch (error) {
      // The move has closed a window of its own.
      if (page === this.window || !page.isClosed()) throw error;
    }
  }

  /** Closes the project manager, and cancels open dialogs: a project isn't saved while they hold changes. */
  async closeDialogs(): Promise<void> {
    for (const page of [this.window, ...this.getWindows()]) {
      const dialogs = page.locator('.MuiDialog-root, [data-open="true"]');
      const cancel = dialogs.last().getByRole('button', { name: /^(Cancel|Close)/ });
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

  private async onControl(page: Page, selector: string, use: (x: number, y: number) => Promise<unknown>) {
    const controls = (await page.evaluate(findControls, selector)).filter(
      ({ label }) => !avoided.test(label),
    );
    const control = this.pick(controls, ({ label }) => label);
    if (control) await use(control.x, control.y);
    return control?.label;
  }

  readonly moves = {
    press: async (page: Page) => {
      const button = await this.onControl(page, buttons, (x, y) => page.mouse.click(x, y));
      this.vainPresses = button === undefined ? this.vainPresses + 1 : 0;
      // It may be in a menu whose entries are all avoided.
      if (button === undefined) await page.keyboard.press('Escape');
      if (this.vainPresses === 10) throw new Error(`Something covers all buttons:\n${this.log.join('\n')}`);
      return button;
    },
    select: (page: Page) => this.onControl(page, rows, (x, y) => page.mouse.click(x, y)),
    open: (page: Page) => this.onControl(page, rows, (x, y) => page.mouse.dblclick(x, y)),
    openMenu: (page: Page) =>
      this.onControl(page, rows, (x, y) => page.mouse.click(x, y, { button: 'right' })),
    openManager: () =>
      this.onControl(this.window, '#main-toolbar-project-manager-button', (x, y) =>
        this.window.mouse.click(x, y),
      ),
    /** Pops the current tab out, or closes the window of one that is. */
    popOut: async (page: Page) => {
      if (page !== this.window) return page.evaluate(() => window.close());
      const tab = await this.onControl(page, '[role="tab"][data-active]', (x, y) =>
        page.mouse.click(x, y, { button: 'right' }),
      );
      const entry = page.getByRole('menuitem', { name: 'Pop out', disabled: false });
      if (tab) await page.getByRole('menu').waitFor();
      if (await entry.count()) await entry.click();
      return tab;
    },
    escape: (page: Page) => page.keyboard.press('Escape'),
    apply: (page: Page) => page.keyboard.press('Control+Enter'),
    undo: (page: Page) => page.keyboard.press('Control+z'),
    key: async (page: Page) => {
      const key = this.pick(keys.map((each, index) => `${each} ${index}`))!.split(' ')[0]!;
      await page.keyboard.press(key);
      if (key === 'F2') await this.enterText(page);
      return key;
    },
    type: async (page: Page) => {
      let text = '';
      const field = await this.onControl(
        page,
        'input:is(:not([type]), [type="text"], [type="number"]), textarea',
        async (x, y) => {
          await page.mouse.click(x, y);
          await page.keyboard.press('Control+a');
          text = await this.enterText(page);
        },
      );
      return `${field} ${text}`;
    },
    choose: (page: Page) =>
      this.onControl(page, 'select', (x, y) =>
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
      const target = this.pick(await page.evaluate(findControls, rows), ({ label }) => label);
      const dragged = await this.onControl(page, rows, async (x, y) => {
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
    const text = this.pick(texts)!;
    if (await page.evaluate(() => document.activeElement?.matches('input, textarea'))) {
      await page.keyboard.press('Backspace');
      await page.keyboard.insertText(text);
      await page.keyboard.press('Enter');
    }
    return text;
  }
}
