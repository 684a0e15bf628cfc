// @vitest-environment happy-dom
import type { JsonRecord } from '@core/serialization/json';
import { vn as library } from '@runtime/testing/loadExtensions';
import { Container } from 'pixi.js';
import { expect, it, vi } from 'vitest';
import { createNewInstanceRenderer } from './instanceRenderers';
import { ObjectsRenderingService } from './ObjectsRenderingService';
import { RenderedInstance } from './RenderedInstance';

// The rendering code reads the library from the global vn, so it has to be there before anything
// is drawn.
vi.stubGlobal('vn', library);
// Vitest hoists this call above the imports, so the renderers already load with the mock. For the
// same reason the factory imports pixi.js itself.
vi.mock('@runtime/drawing/imageTextures', async () => {
  const { Texture } = await import('pixi.js');
  return { makeMissingTexture: () => Texture.EMPTY };
});

/** A child of 20 by 10 that tells where it was put. */
const probes = new Set<Probe>();
class Probe extends RenderedInstance {
  readonly view = this.setCanvasObject(new Container());
  /**
   * Without this the service would only warn and register nothing.
   */
  static getThumbnail = () => 'probe.png';
  override update(): void {
    // A set keeps one entry however often a probe is updated, in the order of first updates. A
    // probe that is never updated doesn't count as drawn.
    probes.add(this);
  }
  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    probes.delete(this);
  }
  override getDefaultWidth = () => 20;
  override getDefaultHeight = () => 10;
}
for (const type of ['Test::Probe', 'Scene3D::Cube3DObject'])
  ObjectsRenderingService.registerInstanceRenderer(type, Probe);
const getSpans = () => Array.from(probes, (probe) => [probe.getInstance().getX(), probe.getWidth()]);

/** Draws an instance, 200 wide, of the first of these types. */
function draw(types: JsonRecord[], content: JsonRecord = {}) {
  // Drops the probes of earlier draws, whose renderers may still exist, so that the set tells
  // about this draw only.
  probes.clear();
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: types }],
    objects: [{ name: 'Thing', type: `Kit::${types[0]!['name']}`, content }],
  });
  // Twice as wide as the area of 100 by 50 in makeType, and just as high, so only horizontal
  // layout has an effect.
  const instance = Object.assign(new vn.InitialInstance(), { customSize: true, width: 200, height: 50 });
  const configuration = project.getObjects().getObject('Thing').getConfiguration();
  const renderer = createNewInstanceRenderer(project, instance, configuration, new Container(), null);
  renderer.update();
  return { renderer, variant: project.getEventsBasedObject(configuration.getType()).getDefaultVariant() };
}

/**
 * The child spans 80 to 100, which puts its right edge on that of the area. Entries in child can
 * replace the probe type, and entries in more are added to the type itself.
 */
const makeType = (name: string, child: JsonRecord, more: JsonRecord = {}): JsonRecord => ({
  name,
  defaultVariant: {
    area: { maxX: 100, maxY: 50 },
    layers: [{ name: '' }],
    objects: [{ name: 'Child', type: 'Test::Probe', ...child }],
    instances: [{ name: 'Child', x: 80 }],
  },
  ...more,
});

// The parent grows from 100 to 200. Tied to the right edge, the child moves from 80 to 180; in
// proportion, its span of 80 to 100 becomes 160 to 200; tied to the center, it stays 30 to the
// right of it, at 130. With its edges tied to different sides it stretches from 80 to 200.
it.each([
  ['WindowLeft', 'WindowRight', 80, 120],
  ['WindowRight', 'None', 180, 20],
  ['None', 'WindowRight', 180, 20],
  ['Proportional', 'Proportional', 160, 40],
  ['WindowCenter', 'WindowCenter', 130, 20],
  ['None', 'None', 80, 20],
])('lays out a child that is anchored %s and %s', (leftEdgeAnchor, rightEdgeAnchor, x, width) => {
  const anchor = {
    name: 'Anchor',
    type: 'AnchorBehavior::AnchorBehavior',
    content: { leftEdgeAnchor, rightEdgeAnchor },
  };
  const { renderer, variant } = draw([
    makeType('Bar', { behaviors: [anchor] }, { isInnerAreaFollowingParentSize: true }),
  ]);
  // A second update must give the same result: the layout has to start from the numbers of the
  // variant, not from those of the previous update, and must leave the variant's own instance as
  // it was.
  renderer.update();
  expect(getSpans()).toEqual([[x, width]]);
  expect(variant.getInitialInstances().instances[0]).toMatchObject({ x: 80, customSize: false });
});

it('hands a property down through nested objects, and drops the children of a hidden layer', () => {
  const mapping = (property: string, ...rules: string[]) => ({
    propertyDescriptors: [
      { name: property, type: 'String', value: 'default' },
      { name: '_PropertyMapping', type: 'Choice', choices: rules.map((value) => ({ value, label: value })) },
    ],
  });
  // Title of the menu becomes Label of the button, and that becomes Text of the probe, so "Play"
  // has to win over both defaults. The entry without an equals sign must be skipped without harm
  // to the one after it.
  const { renderer, variant } = draw(
    [
      makeType('Menu', { type: 'Kit::Button' }, mapping('Title', 'Child.Label=Title')),
      makeType('Button', {}, mapping('Label', 'no rule', 'Child.Text=Label')),
    ],
    { Title: 'Play' },
  );
  expect(Array.from(probes, (probe) => probe.getPropertyOverridings())).toEqual([
    new Map([['Text', 'Play']]),
  ]);

  // This layer belongs to the outer type, so removing the button has to remove the probe inside it
  // as well.
  variant.getLayers().getLayerAt(0).setVisibility(false);
  renderer.update();
  expect(probes.size).toBe(0);
});

it('shows neither a child that starts hidden nor a 3D one that only a 3D object has in games', () => {
  const countShown = (is3D: boolean) => {
    const type = makeType('Thing', { type: 'Scene3D::Cube3DObject' }, { is3D });
    // One visible and one hidden instance: a 3D type shows just the first, and a 2D type shows
    // neither, because the child is a 3D object.
    Object.assign(type['defaultVariant']!, {
      instances: [{ name: 'Child' }, { name: 'Child', hidden: true }],
    });
    return draw([type]).renderer.getCanvasObject()?.children.length;
  };
  expect([countShown(true), countShown(false)]).toEqual([1, 0]);
});

// The egg holds a hen, and the hen's single child stands where the next egg would go on forever.
it('draws a placeholder inside an object that contains itself', () => {
  const { renderer } = draw([makeType('Egg', { type: 'Kit::Hen' }), makeType('Hen', { type: 'Kit::Egg' })]);
  expect(renderer.getCanvasObject()?.children[0]?.children).toHaveLength(1);
});

/** Unfolds to a hundred million children. */
const makeBomb = () => {
  const names = [...'ABCDEFGH'];
  return names.map((name, index) => {
    const child = names[index + 1] ? { type: `Kit::${names[index + 1]}` } : {};
    const type = makeType(name, child);
    // Ten instances in each of eight types multiply to 10 to the power of 8. Only the last type,
    // H, holds probes.
    Object.assign(type['defaultVariant']!, { instances: Array(10).fill({ name: 'Child' }) });
    return type;
  });
};

it('unfolds no more objects inside each other than the editor can draw, again after a removal', () => {
  const { renderer } = draw(makeBomb());
  const drawn = probes.size;
  expect(drawn).toBeGreaterThan(20_000);
  expect(drawn).toBeLessThan(30_000);
  // Removing the children has to give back what they took from the limit; otherwise the next
  // update would draw fewer than before.
  renderer.resetInstanceRenderersFor('Child');
  expect(probes.size).toBe(0);
  renderer.update();
  expect(probes.size).toBe(drawn);

  // Each of these updates its child twice.
  const anchor = { type: 'AnchorBehavior::AnchorBehavior', content: { leftEdgeAnchor: 'Proportional' } };
  // These are 38 types inside each other. Doubling at each level would mean 2 to the power of 38
  // updates of the innermost probe, although there is just one object per level. No probe at the
  // end shows that the nesting was cut off before it.
  const alphabet = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ', ...'abcdefghijkl'];
  draw(
    alphabet.map((name, index) => {
      // The last type has no next one, so it keeps the probe as its child.
      const next = alphabet[index + 1];
      const child = { behaviors: [{ name: 'Anchor', ...anchor }], ...(next && { type: `Kit::${next}` }) };
      return makeType(name, child, { isInnerAreaFollowingParentSize: true });
    }),
  );
  expect(probes.size).toBe(0);
});

it('draws placeholders when many instances unfold that far, until others are gone', () => {
  // The limit is shared by all renderers. As each draw clears the probes, a count of 0 means that
  // the fifth found nothing left of it.
  const renderers = Array.from({ length: 5 }, () => draw(makeBomb()).renderer);
  expect(probes.size).toBe(0);
  for (const renderer of renderers) renderer.onRemovedFromScene();
  const { renderer } = draw(makeBomb());
  expect(probes.size).toBeGreaterThan(20_000);
  // Leaves the limit free for the tests that follow.
  renderer.onRemovedFromScene();
});

it('lays out the children of an older object by its properties', () => {
  const property = (name: string, value: string, child: string) => ({
    name,
    type: 'String',
    value,
    extraInformation: [child],
  });
  const { renderer } = draw([
    {
      name: 'Slider',
      isUsingLegacyInstancesRenderer: true,
      defaultVariant: { objects: ['Hidden', 'Knob', 'Bar'].map((name) => ({ name, type: 'Test::Probe' })) },
      propertyDescriptors: [
        property('BarLeftPadding', '30', 'Bar'),
        property('BarRightPadding', '10', 'Bar'),
        property('KnobAnchorOrigin', 'opposite', 'Knob'),
        property('KnobAnchorTarget', 'top-left', 'Bar'),
        property('ShowHidden', 'false', 'Hidden'),
        property('ParentOrigin', 'center-right', ''),
      ],
    },
  ]);
  // The bar fills 200 less its paddings of 30 and 10, which is 160. The right side of the knob, 20
  // wide, meets the left side of the bar at 30, so it starts at 10. The bar is updated first
  // although it is declared last, since the knob is placed by it.
  expect(getSpans().slice(0, 2)).toEqual([
    [30, 160],
    [10, 20],
  ]);
  // The knob and the bar; the third child is switched off by its property.
  expect(renderer.getCanvasObject()?.children).toHaveLength(2);
  // The right end of 200 and the middle of the height of 50.
  expect([renderer.getOriginX(), renderer.getOriginY()]).toEqual([200, 25]);
});
