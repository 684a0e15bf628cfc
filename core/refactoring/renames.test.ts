/*
 * Checks that a rename reaches the mentions of a thing throughout a project and leaves lookalikes
 * alone. Each entry of the table gives a name, the calls that rename it and the texts that must
 * keep it; one test runs them all, each on a newly built project, and compares its content before
 * and after. The order of calls inside an entry matters, because some refactorings look the thing
 * up by its old name and others run once it has the new one. The tests after the table cover name
 * clashes, leftover values and variants.
 */
import { expect, test } from 'vitest';
import { MapStringString } from '../binding/collections';
import { asSpriteConfiguration } from '../model/casts';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { Animation } from '../model/objects/sprites/Animation';
import { Point } from '../model/objects/sprites/Point';
import { Sprite } from '../model/objects/sprites/Sprite';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Project } from '../project/Project';
import { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { SerializerElement } from '../serialization/SerializerElement';
import { contentOf, findMentions } from '../testing/mentions';
import { buildProjectWithUses } from '../testing/richUses';
import { WholeProjectRefactorer } from '.';
import type { VariablesChangeset } from './variables/VariablesChangeset';

/**
 * The project must not contain this word beforehand: the table's test turns each occurrence back
 * into the old name, so one that was there already would spoil the comparison.
 */
const newName = 'Renamed';

interface Case {
  what: string;
  name: string;
  /** Renames the thing itself, before or after the refactoring, as editors do. */
  rename: (parts: ReturnType<typeof partsOf>) => void;
  /** The texts in which the old name means something else. */
  lookalikes?: string[];
}

/**
 * Finds the parts by the names they have at first, so it has to run before any rename. The objects
 * it returns can still be used after their names change.
 */
function partsOf(project: Project) {
  const harbor = project.getEventsFunctionsExtension('Harbor');
  const shore = project.getLayout('Shore');
  const floating = harbor.behaviors.get('Floating');
  const boat = harbor.objects.get('Boat');
  return { project, harbor, shore, floating, boat };
}

const refactorer = WholeProjectRefactorer;

/** Changes variables as their dialog does. */
function renameVariable(
  container: VariablesContainer,
  rename: () => void,
  apply: (changeset: VariablesChangeset, original: SerializerElement) => void,
): void {
  // The ids have to exist before the snapshot is taken. Then the snapshot and the live container
  // share them, and a variable can be matched with itself although its name differs.
  container.ensurePersistentUuids();
  const original = new SerializerElement();
  container.serializeTo(original);
  rename();
  // Compares the snapshot with the container as it is now, so `rename` has to run between the two.
  // The snapshot is handed on as well, since the container no longer knows the old names.
  apply(refactorer.computeChangesetForVariablesContainer(original, container), original);
}

const cases: Case[] = [
  {
    what: 'an object of a scene',
    name: 'Gull',
    // Lookalikes are written as they read after the rename. In the first one, `Gull.ObjectName()`
    // has become `Renamed.ObjectName()`, while the quoted "Gull" and the words inside the longer
    // string stay.
    rename: ({ project, shore }) => {
      refactorer.objectOrGroupRenamedInScene(project, shore, 'Gull', newName, false);
      shore.objects.getObject('Gull').setName(newName);
    },
    lookalikes: [
      'parameters: "Gull" + Renamed.ObjectName() + "The Sky over Gull.X()"',
      'parameters: Boat.Crew("Gull")',
    ],
  },
  {
    what: 'a global object',
    name: 'Keeper',
    rename: ({ project }) => {
      refactorer.globalObjectOrGroupRenamed(project, 'Keeper', newName, false);
      project.objects.getObject('Keeper').setName(newName);
    },
    lookalikes: ['value: Keeper'],
  },
  {
    what: 'a group of a scene',
    name: 'Animals',
    rename: ({ project, shore }) => {
      // The last argument tells groups from objects: it is `true` here and for the global group,
      // and `false` for objects.
      refactorer.objectOrGroupRenamedInScene(project, shore, 'Animals', newName, true);
      shore.objects.groups.rename('Animals', newName);
    },
    lookalikes: ['folderName: Animals'],
  },
  {
    what: 'a global group',
    name: 'Everybody',
    rename: ({ project }) => {
      refactorer.globalObjectOrGroupRenamed(project, 'Everybody', newName, true);
      project.objects.groups.rename('Everybody', newName);
    },
  },
  {
    what: 'a child of a custom object',
    name: 'Hull',
    rename: ({ project, harbor, boat }) => {
      // The refactoring needs to know which names are visible inside the custom object. No
      // function is involved, so the container for the objects of one is empty.
      const containers = ProjectScopedContainers.makeNewProjectScopedContainersForEventsBasedObject(
        project,
        harbor,
        boat,
        new ObjectsContainer(ObjectsContainer.Function),
      );
      refactorer.objectOrGroupRenamedInEventsBasedObject(project, containers, boat, 'Hull', newName, false);
      boat.getObjects().getObject('Hull').setName(newName);
    },
  },
  {
    what: 'a layer',
    name: 'Sky',
    rename: ({ project, shore }) => {
      // The layer has its new name before the refactoring runs, the opposite order to that of
      // objects and groups above.
      shore.layers.getLayer('Sky').setName(newName);
      refactorer.renameLayerInScene(project, shore, 'Sky', newName);
    },
    lookalikes: [
      'parameters: "Gull" + Gull.ObjectName() + "The Sky over Gull.X()"',
      'parameters: "Sky"',
      'parameters: "Sky" + "Fog"',
      'value: Sky',
    ],
  },
  {
    what: 'an effect of a layer',
    name: 'Fog',
    rename: ({ project, shore }) => {
      const layer = shore.layers.getLayer('Sky');
      layer.effects.getEffect('Fog').setName(newName);
      // Takes the layer itself rather than its name, as effects belong to one layer. The type
      // `Workshop::Fog` contains the same word but names a kind of effect, so it stays.
      refactorer.renameLayerEffectInScene(project, shore, layer, 'Fog', newName);
    },
    lookalikes: ['effectType: Workshop::Fog', 'parameters: "Fog"', 'parameters: "Sky" + "Fog"'],
  },
  {
    what: 'an effect of an object',
    name: 'Outline',
    rename: ({ project, shore }) => {
      // Keeper is a global object, yet the scene is passed along with it, as for the objects of
      // the scene itself.
      const keeper = project.objects.getObject('Keeper');
      keeper.effects.getEffect('Outline').setName(newName);
      refactorer.renameObjectEffectInScene(project, shore, keeper, 'Outline', newName);
    },
  },
  {
    what: 'an animation',
    name: 'Fly',
    rename: ({ project, shore }) => {
      const gull = shore.objects.getObject('Gull');
      asSpriteConfiguration(gull.configuration).getAnimations().getAnimation(0).setName(newName);
      refactorer.renameObjectAnimationInScene(project, shore, gull, 'Fly', newName);
    },
    lookalikes: ['parameters: "Fly"', 'value: Fly'],
  },
  {
    what: 'a point',
    name: 'Hand',
    rename: ({ project, shore }) => {
      const gull = shore.objects.getObject('Gull');
      // One text uses the same point name for two objects. Only the use on Gull may change, which
      // gives `Gull.PointX("Renamed") + Keeper.PointX("Hand")`.
      refactorer.renameObjectPointInScene(project, shore, gull, 'Hand', newName);
    },
    lookalikes: ['name: Hand', 'parameters: Gull.PointX("Renamed") + Keeper.PointX("Hand")'],
  },
  {
    what: 'a scene',
    name: 'Menu',
    rename: ({ project }) => {
      project.getLayout('Menu').setName(newName);
      refactorer.renameLayout(project, 'Menu', newName);
    },
    lookalikes: ['parameters: "Menu" + "Storm"'],
  },
  {
    what: 'a scene with external events and layouts',
    name: 'Shore',
    // Unlike Menu, this scene is also named by external items, so the case covers their
    // `associatedLayout`. Without lookalikes, not a single old mention may remain.
    rename: ({ project, shore }) => {
      shore.setName(newName);
      refactorer.renameLayout(project, 'Shore', newName);
    },
  },
  {
    what: 'an external layout',
    name: 'Storm',
    rename: ({ project }) => {
      project.getExternalLayout('Storm').setName(newName);
      refactorer.renameExternalLayout(project, 'Storm', newName);
    },
    lookalikes: ['parameters: "Menu" + "Storm"'],
  },
  {
    what: 'external events',
    name: 'Weather',
    rename: ({ project }) => {
      // `renameExternalEvents` only follows link events, so the item gets its own new name here. A
      // folder that is also called Weather stays.
      project.getExternalEvents('Weather').setName(newName);
      refactorer.renameExternalEvents(project, 'Weather', newName);
    },
    lookalikes: ['folderName: Weather'],
  },
  {
    what: 'an easing of the project',
    name: 'Swell',
    rename: ({ project }) => {
      project.namedEasings.getNamedEasing('Swell').setName(newName);
      refactorer.renameNamedEasing(project, 'Swell', newName);
    },
  },
  {
    what: 'an easing of an extension',
    name: 'Roll',
    rename: ({ project, harbor }) => {
      // Passes the same extension object that the project holds, because the sheets to change are
      // found by comparing it.
      harbor.namedEasings.getNamedEasing('Roll').setName(newName);
      refactorer.renameNamedEasingInEventsFunctionsExtension(project, harbor, 'Roll', newName);
    },
  },
  {
    what: 'a leaderboard',
    name: 'board-1',
    // Nothing has to be renamed besides the uses: the project refers to leaderboards only by id.
    // The map could hold several ids at once.
    rename: ({ project }) => {
      const newIds = new MapStringString();
      newIds.set('board-1', newName);
      refactorer.renameLeaderboards(project, newIds);
    },
  },
  {
    what: 'a global variable',
    name: 'Score',
    rename: ({ project }) => {
      const { variables } = project;
      renameVariable(
        variables,
        () => variables.rename('Score', newName),
        (changeset, original) =>
          refactorer.applyRefactoringForVariablesContainer(project, variables, changeset, original),
      );
    },
    lookalikes: ['string: Score: 0', 'text: Score: 0'],
  },
  {
    what: 'a child of a variable',
    name: 'Music',
    rename: ({ project }) => {
      const { variables } = project;
      // The change lies one level down, inside `Settings`, but the snapshot and the changeset are
      // still those of the whole container.
      renameVariable(
        variables,
        () => variables.get('Settings').renameChild('Music', newName),
        (changeset, original) =>
          refactorer.applyRefactoringForVariablesContainer(project, variables, changeset, original),
      );
    },
  },
  {
    what: 'a variable of a scene',
    name: 'Wind',
    rename: ({ project, shore: { variables } }) =>
      renameVariable(
        variables,
        () => variables.rename('Wind', newName),
        (changeset, original) =>
          refactorer.applyRefactoringForVariablesContainer(project, variables, changeset, original),
      ),
    lookalikes: ['parameters: "Wind" + PlayerName'],
  },
  {
    what: 'a variable of an object',
    name: 'Hunger',
    // Variables of an object need more context than the others: the instances placed in the scene
    // and the name of the object. As only Gull is named, `Animals.Hunger`, which asks a group,
    // keeps the old name.
    rename: ({ project, shore }) => {
      const { variables } = shore.objects.getObject('Gull');
      renameVariable(
        variables,
        () => variables.rename('Hunger', newName),
        (changeset, original) =>
          refactorer.applyRefactoringForObjectVariablesContainer(
            project,
            variables,
            shore.instances,
            'Gull',
            changeset,
            original,
          ),
      );
    },
    lookalikes: [
      'name: Hunger',
      'orderBy: Animals.Hunger',
      'parameters: Animals.Hunger + Everybody.Health',
      'parameters: Hunger',
    ],
  },
  {
    what: 'an extension',
    name: 'Harbor',
    rename: ({ project, harbor }) => {
      // Runs while the extension still has its old name, unlike the refactoring of scenes. The new
      // name is set afterwards.
      refactorer.renameEventsFunctionsExtension(project, harbor, 'Harbor', newName);
      harbor.setName(newName);
    },
    lookalikes: ['fullName: Harbor', 'identifier: Harbor'],
  },
  {
    what: 'a function',
    name: 'Signal',
    rename: ({ project, harbor }) => {
      refactorer.renameEventsFunction(project, harbor, 'Signal', newName);
      harbor.eventsFunctions.getEventsFunction('Signal').setName(newName);
    },
    lookalikes: ['sentence: Signal to _PARAM1_ on _PARAM2_'],
  },
  {
    what: 'a free expression',
    name: 'Depth',
    rename: ({ project, harbor }) => {
      refactorer.renameEventsFunction(project, harbor, 'Depth', newName);
      harbor.eventsFunctions.getEventsFunction('Depth').setName(newName);
    },
  },
  {
    what: 'a behavior',
    name: 'Floating',
    rename: ({ project, harbor, floating }) => {
      // Only the type changes, from `Harbor::Floating` to `Harbor::Renamed`. The behaviors on
      // objects happen to be called Floating too, and `Gull.Floating::Speed` goes by that name, so
      // it stays.
      refactorer.renameEventsBasedBehavior(project, harbor, 'Floating', newName);
      floating.setName(newName);
    },
    lookalikes: [
      'fullName: Floating',
      'name: Floating',
      'parameters: Floating',
      'parameters: Gull.Hunger + Gull.Floating::Speed(Gull.Hunger, 2)',
    ],
  },
  {
    what: 'a function of a behavior',
    name: 'Speed',
    rename: ({ project, harbor, floating }) => {
      refactorer.renameBehaviorEventsFunction(project, harbor, floating, 'Speed', newName);
      floating.eventsFunctions.getEventsFunction('Speed').setName(newName);
    },
  },
  {
    what: 'a property of a behavior',
    name: 'Draught',
    rename: ({ project, harbor, floating }) => {
      // The property must still have its old name here. `recognize` looks it up by that name, and
      // if it found none, no use in the events of the behavior would count as meant.
      refactorer.renameEventsBasedBehaviorProperty(project, harbor, floating, 'Draught', newName);
      floating.properties.get('Draught').setName(newName);
    },
    lookalikes: ['label: Draught'],
  },
  {
    what: 'a shared property of a behavior',
    name: 'SeaLevel',
    rename: ({ project, harbor, floating }) => {
      // An own property called SeaLevel would hide the shared one, and then the events would be
      // left alone.
      refactorer.renameEventsBasedBehaviorSharedProperty(project, harbor, floating, 'SeaLevel', newName);
      floating.sharedProperties.get('SeaLevel').setName(newName);
    },
  },
  {
    what: 'a custom object',
    name: 'Boat',
    rename: ({ project, harbor, boat }) => {
      // As with behaviors, the type `Harbor::Boat` changes, while the object in the scene that is
      // itself named Boat keeps its name.
      refactorer.renameEventsBasedObject(project, harbor, 'Boat', newName);
      boat.setName(newName);
    },
    lookalikes: [
      'fullName: Boat',
      'name: Boat',
      'objectName: Boat',
      'parameterObjects: Boat',
      'parameters: Boat',
      'parameters: Boat.Crew("Gull")',
    ],
  },
  {
    what: 'a function of a custom object',
    name: 'Crew',
    rename: ({ project, harbor, boat }) => {
      refactorer.renameObjectEventsFunction(project, harbor, boat, 'Crew', newName);
      boat.eventsFunctions.getEventsFunction('Crew').setName(newName);
    },
  },
  {
    what: 'a property of a custom object',
    name: 'Cargo',
    rename: ({ project, harbor, boat }) => {
      // Besides events and stored values, this goes through the property mappings of custom
      // objects, where the name can stand on either side.
      refactorer.renameEventsBasedObjectProperty(project, harbor, boat, 'Cargo', newName);
      boat.properties.get('Cargo').setName(newName);
    },
  },
];

test.each(cases)(
  'renaming $what changes every mention of it, and nothing else',
  ({ name, rename, lookalikes = [] }) => {
    const project = buildProjectWithUses();
    // Taken before anything changes, as the reference for the last check.
    const before = contentOf(project);
    rename(partsOf(project));
    const after = contentOf(project);
    // Catches a name that the project doesn't contain at all. If nothing changed then, the two
    // checks below would pass without having tested anything.
    expect(findMentions(newName, after)).not.toEqual([]);
    // Compares the whole list, so it fails both when a mention was missed and when a lookalike was
    // renamed by mistake.
    expect(findMentions(name, after)).toEqual(lookalikes);
    // Putting the old name back has to restore the exact content. This shows damage that the lists
    // can't, such as a lost value or a changed order.
    expect(after.replaceAll(newName, name)).toBe(before);
  },
);

test('global groups and objects follow an object of a scene, unless another scene has one of that name', () => {
  const project = buildProjectWithUses();
  const { shore } = partsOf(project);
  const group = project.objects.groups.insertNew('Wildlife', 0);
  group.addObject('Gull');
  // Returns what two global places say after the rename: the members of the group, and a list of
  // objects that a behavior of Keeper stores as text.
  const rename = (oldName: string, name: string) => {
    refactorer.objectOrGroupRenamedInScene(project, shore, oldName, name, false);
    shore.objects.getObject(oldName).setName(name);
    const { content } = project.objects.getObject('Keeper').getBehavior('Floating');
    return [...group.objectNames, content.getChild('Rivals').getStringValue()];
  };
  // Only the name between the commas is replaced, so the space before `Tern` and the missing one
  // before `Keeper` survive.
  expect(rename('Gull', 'Tern')).toEqual(['Tern', 'Animals, Tern,Keeper']);
  // From here on, `Tern` in a global place can also mean the object of Menu. The second rename
  // must therefore leave both places as they were.
  project.getLayout('Menu').objects.insertNewObject(project, 'Sprite', 'Tern', 0);
  expect(rename('Tern', 'Puffin')).toEqual(['Tern', 'Animals, Tern,Keeper']);
});

test('a global object is also renamed in external layouts whose scene is gone', () => {
  const project = buildProjectWithUses();
  const storm = project.getExternalLayout('Storm');
  // Ties the layout to a scene that doesn't exist, so its instances can't be reached by going
  // through the scenes.
  storm.setAssociatedLayout('Flooded');
  storm.instances.insertNewInitialInstance().setObjectName('Keeper');
  refactorer.globalObjectOrGroupRenamed(project, 'Keeper', newName, false);
  const names = storm.instances.instances.map(({ objectName }) => objectName);
  expect(names).toContain(newName);
  expect(names).not.toContain('Keeper');
});

test('a property keeps its values when it gets the name of a deleted one', () => {
  const project = buildProjectWithUses();
  const { harbor, shore, floating, boat } = partsOf(project);
  const overriding = boat.defaultVariant.instances.instances[0]?.overridings[0];
  // This instance overrides only Size, the property about to be deleted, and says nothing about
  // Draught.
  overriding?.load({ content: { Size: 'Small' } });
  shore.getBehaviorSharedData('Floating').load({ content: { SeaLevel: 300, Depth: 20 } });

  // Removes just the definition. Values already stored under `Size` stay behind, and the next
  // rename runs into them.
  floating.properties.remove('Size');
  refactorer.renameEventsBasedBehaviorProperty(project, harbor, floating, 'Draught', 'Size');
  refactorer.renameEventsBasedBehaviorSharedProperty(project, harbor, floating, 'SeaLevel', 'Depth');
  boat.properties.remove('Board');
  refactorer.renameEventsBasedObjectProperty(project, harbor, boat, 'Cargo', 'Board');
  const owners = [
    project.objects.getObject('Keeper').getBehavior('Floating'),
    overriding,
    shore.getBehaviorSharedData('Floating'),
    shore.objects.getObject('Boat').configuration,
  ];
  // The values of the renamed properties win over leftovers: 300 replaces the 20 stored as Depth.
  // The override had no Draught to pass on, so its old `Small` has to vanish instead of posing as
  // a value of the renamed property.
  expect(owners.map((owner) => owner?.save()['content'])).toEqual([
    expect.objectContaining({ Size: 12 }),
    {},
    { Depth: 300 },
    { Board: 'Fish' },
  ]);
});

/** The same child in the default variant and in another one. */
function findSails({ defaultVariant, variants }: ReturnType<typeof partsOf>['boat']) {
  const [sail, ofVariant] = [defaultVariant, variants.getVariant('Old')].map(({ objects }) =>
    objects.getObject('Sail'),
  );
  // Besides giving a clear failure, this rules out `undefined` for both, so callers can use the
  // pair without checks.
  if (!sail || !ofVariant) throw new Error('The fixture lacks them.');
  return [sail, ofVariant] as const;
}

test('what a child has gets its new name in all variants, which keep their own values', () => {
  const project = buildProjectWithUses();
  const { harbor, boat } = partsOf(project);
  const [sail, ofVariant] = findSails(boat);
  for (const [index, child] of [sail, ofVariant].entries()) {
    const effect = child.effects.insertNewEffect('Haze', 0);
    effect.setEffectType('Workshop::Fog');
    // The density is 0 in the default variant and 1 in the other, which shows later whether an
    // effect was renamed in place or copied over.
    effect.setDoubleParameter('density', index);
    const frame = new Sprite();
    frame.addPoint(new Point('Tip'));
    const animation = new Animation();
    animation.setName('Up');
    animation.setDirectionsCount(1);
    animation.getDirection(0).addSprite(frame);
    asSpriteConfiguration(child.configuration).getAnimations().addAnimation(animation);
  }
  // Only the child of the default variant is passed. The checks below look at the other one, which
  // has to be found through the custom object.
  refactorer.renameObjectEffectInEventsBasedObject(project, harbor, boat, sail, 'Haze', 'Mist');
  refactorer.renameObjectAnimationInEventsBasedObject(project, harbor, boat, sail, 'Up', 'Hoisted');
  refactorer.renameObjectPointInEventsBasedObject(project, harbor, boat, sail, 'Tip', 'Top');
  expect(ofVariant.effects.getEffect('Mist').getDoubleParameter('density')).toBe(1);
  const animation = asSpriteConfiguration(ofVariant.configuration).getAnimations().getAnimation(0);
  expect(animation.getName()).toBe('Hoisted');
  expect(animation.getDirection(0).getSprite(0).hasPoint('Top')).toBe(true);
});

test('an animation without a name gets one in all variants, and no behavior chooses it then', () => {
  const project = buildProjectWithUses();
  const { harbor, boat } = partsOf(project);
  const [sail, ofVariant] = findSails(boat);
  const lists = [sail, ofVariant].map(({ configuration }) =>
    asSpriteConfiguration(configuration).getAnimations(),
  );
  // Two nameless animations each, so that the name alone can't tell which one is meant.
  for (const list of lists) for (const _ of [1, 2]) list.addAnimation(new Animation());
  const floating = sail.addNewBehavior(project, 'Harbor::Floating', 'Floating');
  // An empty choice means that no animation is chosen, although it equals the name of the nameless
  // ones.
  floating.updateProperty('Pose', '');

  // Only the default variant gets the final name directly; the other still has two nameless
  // animations when the refactorings start.
  lists[0]?.getAnimation(1).setName('Up');
  // Dialogs apply all renames at the end: here, a name with a typing error, and its correction.
  refactorer.renameObjectAnimationInEventsBasedObject(project, harbor, boat, sail, '', 'Upp');
  // The first call gives the other variant `Upp`, and this one turns it into `Up`. The name has to
  // end up second in both lists, not on the first nameless animation.
  refactorer.renameObjectAnimationInEventsBasedObject(project, harbor, boat, sail, 'Upp', 'Up');
  expect(lists.map(({ animations }) => animations.map(({ name }) => name))).toEqual([
    ['', 'Up'],
    ['', 'Up'],
  ]);
  // `renameInBehaviors` returns at once when the old name is empty. Otherwise this choice would
  // have become `Upp` and then `Up`.
  expect(floating.getProperties().items.get('Pose')?.value).toBe('');
});
