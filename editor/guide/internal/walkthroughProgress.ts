/** How far the space shooter of the walkthrough has come, as the project shows it. */
import type { InstructionsList, Layout, Project } from '@core/library';
import { mapFor } from '@editor/project/mapFor';

/**
 * Derived from the function, so a flag added there is at once part of the type.
 */
export type WalkthroughProgress = ReturnType<typeof readProgress>;

interface GuideInstruction {
  type: string;
  parameters: string[];
}

/**
 * Puts nested instructions into the same flat list, each after its parent, so a key condition
 * inside a group counts like one at the top.
 */
const collectGuideInstructions = (list: InstructionsList): GuideInstruction[] =>
  mapFor(0, list.size(), (index) => list.get(index)).flatMap((instruction) => [
    {
      type: instruction.getType(),
      parameters: mapFor(0, instruction.getParametersCount(), (index) =>
        instruction.getParameter(index).getPlainString(),
      ),
    },
    ...collectGuideInstructions(instruction.getSubInstructions()),
  ]);

/** The top-level events; null for those that aren't standard. */
function readEvents(scene: Layout | null) {
  // Without a scene the count is 0 and the result is an empty list. That is also why the assertion
  // inside the callback holds.
  const events = scene?.getEvents();
  return mapFor(0, events?.getEventsCount() ?? 0, (index) => {
    const event = events!.getEventAt(index);
    // The null keeps the event's place in the list, which matters for finding the real last event.
    if (event.getType() !== 'BuiltinCommonInstructions::Standard') return null;
    const standard = vn.asStandardEvent(event);
    const conditions = collectGuideInstructions(standard.getConditions());
    const actions = collectGuideInstructions(standard.getActions());
    // Conditions and actions are pooled, and names compares whole parameters: "Laser" is found,
    // "Laser.X()" isn't.
    const parameters = [...conditions, ...actions].flatMap((instruction) => instruction.parameters);
    return {
      hasCondition: (types: RegExp) => conditions.some(({ type }) => types.test(type)),
      hasAction: (types: RegExp) => actions.some(({ type }) => types.test(type)),
      names: (...objects: string[]) => objects.some((object) => parameters.includes(object)),
    };
  });
}

/**
 * A null scene gives false for each flag and 0 for activeStageIndex, so the walkthrough begins at
 * its first stage.
 */
function readProgress(scene: Layout | null) {
  const instances = scene?.getInitialInstances().instances ?? [];
  // One of the names is enough. The instance's layer is put in lower case before comparing, so the
  // layer passed in must be lower case already.
  const isPlaced = (names: string[], layer?: string) =>
    instances.some(
      (instance) =>
        names.includes(instance.objectName) && (!layer || instance.getLayer().toLowerCase() === layer),
    );
  const hudTexts = ['ScoreText', 'ShieldText'];

  // Two lists are needed: this one has a null for each event that isn't standard, the next has the
  // standard events alone, for looking up rules.
  const all = readEvents(scene);
  const events = all.filter((event) => event !== null);
  type GuideEvent = (typeof events)[number];
  const withCondition = (types: RegExp) => events.filter((event) => event.hasCondition(types));
  const does = (rule: GuideEvent[], types: RegExp) => rule.some((event) => event.hasAction(types));
  // The object's name and the Create action must be in the same event, though not necessarily in
  // the same instruction.
  const creates = (rule: GuideEvent[], ...objects: string[]) =>
    does(
      rule.filter((event) => event.names(...objects)),
      /^Create(ByName)?$/,
    );
  // True if a standard event comes after the first one of this rule. An empty rule gives false,
  // and a trailing event of another type doesn't count.
  const isFollowed = ([first]: GuideEvent[]) => !!first && first !== events.at(-1);

  const start = withCondition(/^(SceneJustBegins|DepartScene)$/);
  const shoot = withCondition(/^Key(Pressed|FromTextPressed|FromTextJustPressed)$/);
  const spawn = withCondition(/^(Compare)?Timer$/);
  const hit = withCondition(/Collision/).filter((event) => event.names('Laser'));
  // Taken from the full list: if the last event isn't standard, this is null and lastEventEmpty is
  // false, so the guide asks for a new event.
  const last = all.at(-1);

  const flags = {
    hasStarfield: isPlaced(['Starfield']),
    starfieldOnBackground: isPlaced(['Starfield'], 'background'),
    hasPlayerShip: isPlaced(['PlayerShip']),
    hasScoreText: isPlaced(hudTexts),
    scoreOnHud: isPlaced(hudTexts, 'hud'),
    lastEventHasAction: !!last?.hasAction(/./),
    lastEventEmpty: !!last && !last.hasAction(/./) && !last.hasCondition(/./),
    startEventFound: start.length > 0,
    startHasTimer: does(start, /^ResetTimer$/),
    startHasMusic: does(start, /^Play(Music|Sound)(OnChannel)?$/),
    shootEventFound: shoot.length > 0,
    shootHasOnce: shoot.some((event) => event.hasCondition(/^(.*::)?Once$|^KeyFromTextJustPressed$/)),
    shootHasLaser: creates(shoot, 'Laser'),
    spawnEventFound: spawn.length > 0,
    spawnHasReset: does(spawn, /^ResetTimer$/),
    spawnHasCreate: creates(spawn, 'Meteor', 'EnemyUFO', 'EnemyRaider'),
    hitEventFound: hit.length > 0,
    hitHasExplosion: creates(hit, 'Explosion'),
    hitHasDelete: does(hit, /^Delete$/),
    hitHasScoreVar: does(hit, /^(SetNumberVariable|ModVarScene|ModVarGlobal)$/),
    hitHasScoreText: does(hit, /::SetValue$|^(ModifyText|TextObject::String)$/),
  };
  // Who has gone on to the next event isn't held back by what is optional.
  const hasStartRule = flags.startHasTimer && (flags.startHasMusic || isFollowed(start));
  // The trigger isn't required here, in keeping with getShootSpec, where it can be skipped.
  const hasShootRule = flags.shootHasLaser;
  const hasSpawnRule = flags.spawnHasReset && flags.spawnHasCreate;
  const hasHitRule =
    flags.hitHasDelete &&
    ((flags.hitHasExplosion && flags.hitHasScoreVar && flags.hitHasScoreText) || isFollowed(hit));
  // The last entry is false for good, so indexOf finds something even when all else is done, and
  // then gives 6. It compares strictly, so entries must be real booleans; undefined would be
  // passed over. The first gap wins: with finished events but no text on the HUD layer, the result
  // is 1.
  const stages = [
    flags.hasStarfield && flags.hasPlayerShip,
    flags.scoreOnHud,
    hasStartRule,
    hasShootRule,
    hasSpawnRule,
    hasHitRule,
    false,
  ];
  return { ...flags, activeStageIndex: stages.indexOf(false) };
}

/**
 * The checks run before getLayout, so it is asked for the scene only if the project is alive and
 * has one of that name. Otherwise the progress is that of an empty scene.
 */
export const computeWalkthroughProgress = (project: Project): WalkthroughProgress =>
  readProgress(project.isAlive && project.hasLayoutNamed('Level 1') ? project.getLayout('Level 1') : null);
